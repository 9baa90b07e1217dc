"""Reads the types, materials and single-value properties of the objects in a STEP file.

    StepFile("house.ifc").describe()["2O2Fr$t4X7Zf8NOew3FLOH"]["material"]

This doesn't use the module, so it reveals errors that import and export have in common.
"""
import re

TOKEN = re.compile(r"'((?:[^']|'')*)'|([(),])|([^\s'(),]+)")
UNITS = {"LENGTH": 1, "AREA": 2, "VOLUME": 3, "PLANEANGLE": 0, "THERMODYNAMICTEMPERATURE": 0}
PREFIXES = {"EXA": 1e18, "PETA": 1e15, "TERA": 1e12, "GIGA": 1e9, "MEGA": 1e6, "KILO": 1e3, "HECTO": 1e2, "DECA": 1e1, "DECI": 1e-1,
            "CENTI": 1e-2, "MILLI": 1e-3, "MICRO": 1e-6, "NANO": 1e-9, "PICO": 1e-12, "FEMTO": 1e-15, "ATTO": 1e-18}
MEASURES = {"LENGTHMEASURE": "LENGTH", "AREAMEASURE": "AREA", "VOLUMEMEASURE": "VOLUME", "PLANEANGLEMEASURE": "PLANEANGLE",
            "THERMODYNAMICTEMPERATUREMEASURE": "THERMODYNAMICTEMPERATURE"}


class Text(str):
    """A text that was in quotes."""


def decode(text):
    text = re.sub(r"\\X2\\([0-9A-F]+)\\X0\\", lambda m: bytes.fromhex(m[1]).decode("utf-16-be"), text.replace("''", "'"))
    text = re.sub(r"\\X\\([0-9A-F]{2})", lambda m: chr(int(m[1], 16)), text)
    return Text(re.sub(r"\\S\\(.)", lambda m: chr(ord(m[1]) + 128), text).replace("\\\\", "\\"))


def parse(text):
    """Returns the arguments of an entity as lists, texts and words. A value with a type becomes ('IFCLABEL', [...])."""
    stack = [[]]
    for match in TOKEN.finditer(text):
        quoted, mark, word = match.groups()
        if mark == "(":
            stack.append([])
        elif mark == ")":
            inner = stack.pop()
            typed = stack[-1] and isinstance(stack[-1][-1], str) and not isinstance(stack[-1][-1], Text) and stack[-1][-1].startswith("IFC")
            stack[-1].append((stack[-1].pop(), inner) if typed else inner)
        elif not mark:
            stack[-1].append(decode(quoted) if word is None else word)
    return stack[0][0]


class StepFile:
    def __init__(self, path):
        with open(path, encoding="utf-8", errors="replace") as file:
            rows = re.finditer(r"(#\d+)\s*=\s*(\w+)\s*(\((?:[^';]|'(?:[^']|'')*')*\))\s*;", file.read())
        self.rows = {row[1]: (row[2].upper(), row[3]) for row in rows}
        self.parsed = {}
        assignment = next((i for i, (name, _) in self.rows.items() if name == "IFCUNITASSIGNMENT"), None)
        self.units = dict(self.read_unit(unit) for unit in self[assignment][0]) if assignment else {}

    def __getitem__(self, number):
        if number not in self.parsed:
            self.parsed[number] = parse(self.rows[number][1]) if number in self.rows else []
        return self.parsed[number]

    def kind(self, number):
        return self.rows[number][0] if number in self.rows else ""

    def all(self, kind):
        return [self[number] for number, (name, _) in self.rows.items() if name == kind]

    def read_unit(self, number):
        """Returns the kind of a unit, its size in SI units, and its zero point in these."""
        arguments = self[number]
        if self.kind(number) == "IFCSIUNIT":
            kind = arguments[1].strip(".").removesuffix("UNIT")
            size = PREFIXES.get(arguments[2].strip("."), 1) ** (UNITS.get(kind) or 1)
            return kind, (size, 273.15 if arguments[3] == ".DEGREE_CELSIUS." else 0)
        if self.kind(number) == "IFCCONVERSIONBASEDUNIT":
            (_, [factor]), inner = self[arguments[3]]
            return arguments[1].strip(".").removesuffix("UNIT"), (float(factor) * self.read_unit(inner)[1][0], 0)
        return number, (1, 0)

    def read_value(self, value, unit):
        kind, [text] = value
        if isinstance(text, Text) or text.startswith("."):
            return str(text)
        measure = MEASURES.get(kind.removeprefix("IFC").removeprefix("POSITIVE"))
        if not measure:
            return float(text)
        size, zero = self.read_unit(unit)[1] if unit != "$" else self.units.get(measure, (1, 0))
        return float(text) * size + zero

    def read_set(self, number):
        if self.kind(number) != "IFCPROPERTYSET":
            return {}
        name, properties = self[number][2], self[number][4]
        singles = [self[p] for p in properties if self.kind(p) == "IFCPROPERTYSINGLEVALUE"]
        return {f"{name}: {p[0]}": self.read_value(p[2], p[3]) for p in singles if p[2] != "$"}

    def read_material(self, number):
        kind, arguments = self.kind(number), self[number]
        if kind == "IFCMATERIAL":
            return [str(arguments[0])] if arguments[0] else []
        if kind == "IFCMATERIALLAYERSETUSAGE":
            return self.read_material(arguments[0])
        if kind == "IFCMATERIALLAYER":
            thickness = float(arguments[1]) * self.units.get("LENGTH", (1, 0))[0]
            return [f"{thickness:.4f} m {name}" for name in (self.read_material(arguments[0]) if arguments[0] != "$" else []) or ["?"]]
        parts = arguments[0] if kind in ("IFCMATERIALLAYERSET", "IFCMATERIALLIST") else []
        return [name for part in parts for name in self.read_material(part)]

    def describe(self):
        """Returns the name, type, properties and materials of each object, by GlobalId."""
        types, materials, sets = {}, {}, {}
        for _, _, _, _, objects, kind in self.all("IFCRELDEFINESBYTYPE"):
            types.update(dict.fromkeys(objects, kind))
        for _, _, _, _, objects, material in self.all("IFCRELASSOCIATESMATERIAL"):
            materials.update(dict.fromkeys(objects, material))
        for _, _, _, _, objects, properties in self.all("IFCRELDEFINESBYPROPERTIES"):
            for item in objects:
                sets.setdefault(item, []).append(properties)
        found = {}
        for item in types.keys() | materials.keys() | sets.keys():
            if self.kind(item) == "IFCOPENINGELEMENT":    # an export may give it another GlobalId
                continue
            kind = types.get(item)
            of_type = self[kind][5] if kind else "$"
            properties = {}
            for number in [*(of_type if of_type != "$" else []), *sets.get(item, [])]:
                properties.update(self.read_set(number))
            name = str(self[kind][2]) if kind else ""
            material = materials.get(item) or materials.get(kind)
            found[str(self[item][0])] = {"name": str(self[item][2]), "type": "" if name == "$" else name, "properties": properties,
                                         "material": self.read_material(material) if material else []}
        return found
