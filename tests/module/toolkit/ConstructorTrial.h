// Calls entity constructors with a value for each argument, and checks which attribute each one reaches.
//
//   class Constructors : public ConstructorTrial {};
//
//   TEST_F(Constructors, SetTheAttributesOfElements) {
//       tryAll({
//           {"IfcDoor", &IFCFileOwner::createDoor},                                      // in the order of the schema
//           {"IfcSlab", &IFCFileOwner::createSlab, "GlobalId … Tag PredefinedType Representation"},    // in another order
//       });
//
// "-" stands for an argument that sets no attribute. Functions that complete an existing entity get a new one of the
// given type.
#pragma once

#include <sstream>

#include "host/document/model/Element.h"
#include "sdai/step/StepFormatter.h"
#include "sdai/store/Database.h"
#include "tests/module/toolkit/OpenFile.h"

// Serves constructors that take an Element or an ElementType. One object does for both, because a
// pointer to it converts to either.
struct SomeElementType final : ElementKind<SomeElementType, ElementType> {};

// Returns the STEP record without its number, such as "IFCBEAM('3Ep4…',#2,$,$,$,#44,$,$)", or "nothing" if the entity
// doesn't exist.
inline std::string recordOf(const IFCAnyHandle& entity) {
    const sdai::FoundInstance found = sdai::findInstance(entity.id());
    if (!found) return "nothing";
    std::string text;
    sdai::StepFormatter(found.model->schema(), text).appendRecord(*found.instance);
    // Cuts out what lies between the first '=' and the last ';'. For "#7=IFCSLAB('a;b');" these
    // are at 2 and 17, so 14 characters from position 3 remain. Searching for the ';' from the end
    // keeps one inside a text from cutting the record short.
    return text.substr(text.find('=') + 1, text.rfind(';') - text.find('=') - 1);
}

// Returns the entity's number in a file, such as "#12".
inline std::string numberOf(const IFCAnyHandle& entity) { return "#" + std::to_string(entity.stepId()); }

// Creates the arguments of a constructor, one after the other. Each is valid for the attribute that it sets. Texts,
// numbers and entities also differ from those of the other arguments.
class TrialArguments {
public:
    // The members are initialized in the order of their declaration, and each needs the one
    // before: the schema finds the entity, and the entity gives the number of expected values. All
    // start as "$", so an attribute that no argument sets must stay unset.
    TrialArguments(IFCFileOwner& file, const char* entityName, const char* attributeNames)
        : file_(file), schema_(sdai::Database::current()->findModel(file.getEDMModel().id())->schema()),
          entity_(schema_.entities()[schema_.findEntity(entityName)]), expected_(entity_.attributes.size(), "$") {
        std::istringstream names(attributeNames);
        for (std::string name; names >> name;) attributeOfArgument_.push_back(name == "-" ? kNoAttribute : find(name));
        // Without names, the arguments are taken to set the attributes in the order of the schema.
        // Derived attributes are skipped, since no argument can set them. For IfcSIUnit, whose
        // first attribute is derived, the first argument belongs to attribute 1.
        if (!attributeOfArgument_.empty()) return;
        for (std::size_t i = 0; i < entity_.attributes.size(); ++i) {
            if (!entity_.attributes[i].derived) attributeOfArgument_.push_back(static_cast<int>(i));
        }
    }

    // Moves on to the next argument and makes its value. Functions can't be overloaded by their
    // result, so a null pointer of the wanted type selects the make function; it is never
    // dereferenced.
    template <class T>
    T next() {
        if (nextArgument_ == attributeOfArgument_.size())
            ADD_FAILURE() << "the constructor has more arguments than expected";
        // Surplus arguments are treated like "-", so the list isn't read beyond its end after the
        // failure has been reported.
        currentAttribute_ =
            nextArgument_ < attributeOfArgument_.size() ? attributeOfArgument_[nextArgument_++] : kNoAttribute;
        return make(static_cast<T*>(nullptr));
    }

    // Returns the expected values, one line for each attribute.
    std::string expected() const {
        // Call this only after the constructor has taken its arguments, since only next() notes
        // values and counts them.
        EXPECT_EQ(nextArgument_, attributeOfArgument_.size()) << "the constructor has fewer arguments than expected";
        std::string text;
        for (std::size_t i = 0; i < expected_.size(); ++i) text += line(i, expected_[i]);
        return text;
    }

    std::string actual(const IFCAnyHandle& entity) const {
        std::string text;
        const sdai::Instance& instance = *sdai::findInstance(entity.id()).instance;
        // Compares addresses within the same schema, so an instance of a subtype or supertype
        // fails too.
        EXPECT_EQ(&schema_.entities()[instance.entity], &entity_);
        for (std::size_t i = 0; i < expected_.size(); ++i) {
            std::string value;
            sdai::StepFormatter(schema_, value).appendValue(instance.values[i], entity_.attributes[i].domain);
            // If any literal will do, a value that starts with '.' is replaced by the placeholder
            // and then compares equal. An unset "$" is kept and shows up as a difference.
            if (expected_[i] == kAnyLiteral && value.front() == '.') value = kAnyLiteral;
            text += line(i, value);
        }
        return text;
    }

private:
    static constexpr int kNoAttribute = -1;
    // The blank keeps this text from matching a real literal.
    static constexpr const char* kAnyLiteral = ". .";    // other tests check which number selects which literal
    using Kind = sdai::Domain::Kind;

    int find(const std::string& name) const {
        const sdai::FoundAttribute found = schema_.findAttribute(schema_.findEntity(entity_.name), name);
        EXPECT_NE(found.explicitIndex, sdai::kNone) << entity_.name << " has no " << name;
        return found.explicitIndex;
    }

    std::string line(std::size_t attribute, const std::string& value) const {
        return entity_.attributes[attribute].name + " = " + value + "\n";
    }

    // Notes the text that the current attribute should get, and returns the value.
    template <class T>
    T noteExpected(const std::string& text, const T& value) {
        // An argument without an attribute still gets its value, but nothing is expected of it. If
        // its value reaches some attribute nevertheless, that attribute differs from its "$".
        if (currentAttribute_ != kNoAttribute) expected_[currentAttribute_] = text;
        return value;
    }

    // The domain of the attribute or, for an aggregate, of its members.
    const sdai::Domain& domain() const {
        const sdai::Domain& attributeDomain = schema_.domain(entity_.attributes[currentAttribute_].domain);
        return attributeDomain.kind == Kind::Aggregate ? schema_.domain(attributeDomain.element) : attributeDomain;
    }
    // Numbers and flags may belong to no attribute, so this is checked before domain() uses
    // currentAttribute_ as an index. domain() and attributeName() themselves need a real
    // attribute.
    bool isEnumeration() const { return currentAttribute_ != kNoAttribute && domain().kind == Kind::Enumeration; }
    std::string attributeName() const { return entity_.attributes[currentAttribute_].name; }

    // Creates an instance of the first entity in the schema that isn't abstract and that the
    // attribute accepts. Each call creates a new one, so two arguments never share a number, and
    // swapped ones are noticed.
    IFCAnyHandle makeInstance() {
        // accepts() wants an index, which is the distance from the start of the list. This
        // requires domain() to return a reference into that list, not a copy.
        const auto domainIndex = static_cast<sdai::DomainIndex>(&domain() - schema_.domains().data());
        for (std::size_t i = 0; i < schema_.entities().size(); ++i) {
            const sdai::Entity& entity = schema_.entities()[i];
            if (!entity.abstract && schema_.accepts(domainIndex, static_cast<sdai::EntityIndex>(i)))
                return file_.createInstance(entity.name.c_str());
        }
        ADD_FAILURE() << attributeName() << " takes no instance";
        return {};
    }

    // An enumeration gets its first literal, which is passed without dots and expected with them.
    // Other attributes get their own name, so Tag must become 'Tag'.
    AString make(AString*) {
        if (!isEnumeration()) return noteExpected("'" + attributeName() + "'", AString(attributeName()));
        const std::string literal = schema_.types()[domain().base].literals.front();
        return noteExpected("." + literal + ".", AString(literal));
    }
    IFCLabel make(IFCLabel*) { return noteExpected("'" + attributeName() + "'", IFCLabel(attributeName().c_str())); }
    IFCAnyHandle make(IFCAnyHandle*) {
        const IFCAnyHandle instance = makeInstance();
        return noteExpected(numberOf(instance), instance);
    }
    IFCValue make(IFCValue*) {
        // In a select, STEP writes the type along with the value, hence the IFCLABEL around the
        // text. Elsewhere the bare number is expected, such as "3." for attribute 3.
        if (domain().kind == Kind::Select)
            return noteExpected("IFCLABEL('" + attributeName() + "')", IFCValue::createAsLabel(attributeName()));
        return noteExpected(std::to_string(currentAttribute_) + ".",
                            IFCValue::createAsLengthMeasure(currentAttribute_));
    }
    // The index of the attribute serves as the value, so that numbers differ between attributes.
    // STEP writes a whole real number with a trailing point: 4 becomes "4.".
    double make(double*) { return noteExpected(std::to_string(currentAttribute_) + ".", double(currentAttribute_)); }
    IFCMeasureValue make(IFCMeasureValue*) { return IFCMeasureValue::create(make(static_cast<double*>(nullptr))); }
    int make(int*) {
        return isEnumeration() ? noteExpected(kAnyLiteral, 1)
                               : noteExpected(std::to_string(currentAttribute_), currentAttribute_);
    }
    EDMInteger make(EDMInteger*) { return EDMInteger(make(static_cast<int*>(nullptr))); }
    // Some flags select one of two literals, such as .INTERNAL. for false in IfcSpace. For these,
    // only the presence of a literal is checked.
    bool make(bool*) { return noteExpected(isEnumeration() ? kAnyLiteral : ".T.", true); }
    EDMBoolean make(EDMBoolean*) { return noteExpected(".F.", EDMBoolean(false)); }
    EDMLogical make(EDMLogical*) { return noteExpected(".U.", EDMLogical(IFCLogical::Unknown)); }

    template <class T>
    requires std::is_enum_v<T>
    T make(T*) {
        return noteExpected(kAnyLiteral, static_cast<T>(1));
    }

    template <class T>
    std::vector<T> make(std::vector<T>*) {
        return {makeOnlyMember<T>()};
    }
    template <class T>
    std::set<T> make(std::set<T>*) {
        return {makeOnlyMember<T>()};
    }
    // Makes the member first, which notes its text, and then puts that text in parentheses. For
    // attribute 9 and a vector of int, the member is 9 and "(9)" is expected. The attribute must
    // be a real one, as it is used as an index here.
    template <class T>
    T makeOnlyMember() {
        T member = make(static_cast<T*>(nullptr));
        expected_[currentAttribute_] = "(" + expected_[currentAttribute_] + ")";
        return member;
    }

    // Pointers to elements note nothing, so the list of names needs a "-" for each of them.
    const Element* make(const Element**) { return &element_; }
    const ElementType* make(const ElementType**) { return &element_; }

    IFCFileOwner& file_;
    const sdai::Schema& schema_;
    const sdai::Entity& entity_;
    std::vector<std::string> expected_;       // of each attribute, in STEP format
    std::vector<int> attributeOfArgument_;    // an index into entity_.attributes, or kNoAttribute
    std::size_t nextArgument_ = 0;
    // Set by next() before it calls make, and read by all functions that choose or note a value.
    int currentAttribute_ = kNoAttribute;
    SomeElementType element_;
};

// Hides the differing parameters of the constructors behind one kind of call, so that a single
// list can hold them all.
struct Constructor {
    template <class... Parameter>
    Constructor(const char* entity, IFCAnyHandle (IFCFileOwner::*constructor)(Parameter...),
                const char* attributeNames = "")
        : entity(entity), attributeNames(attributeNames),
          call([constructor](IFCFileOwner& file, TrialArguments& arguments) {
              // The braces matter: they evaluate the calls of next() from left to right, while the
              // order of function arguments is unspecified, and next() counts on the order of the
              // parameters. The tuple holds decayed copies, so parameters that are references stay
              // valid during the call.
              std::tuple<std::decay_t<Parameter>...> values{arguments.next<std::decay_t<Parameter>>()...};
              return std::apply([&](const auto&... value) { return (file.*constructor)(value...); }, values);
          }) {}

    // For functions that return nothing and fill in an entity. The entity isn't one of the trial
    // arguments, so the names start with the parameter after it.
    template <class... Parameter>
    Constructor(const char* entity, void (IFCFileOwner::*complete)(const IFCAnyHandle&, Parameter...),
                const char* attributeNames)
        : entity(entity), attributeNames(attributeNames),
          call([entity, complete](IFCFileOwner& file, TrialArguments& arguments) {
              const IFCAnyHandle created = file.createInstance(entity);
              std::tuple<std::decay_t<Parameter>...> values{arguments.next<std::decay_t<Parameter>>()...};
              std::apply([&](const auto&... value) { (file.*complete)(created, value...); }, values);
              return created;
          }) {}

    const char* entity;
    const char* attributeNames;
    std::function<IFCAnyHandle(IFCFileOwner&, TrialArguments&)> call;
};

// Picks one of several constructors with the same name.
template <class Signature>
constexpr auto overload(Signature IFCFileOwner::*constructor) {
    // The caller gives the function type explicitly, which selects the overload; the address of an
    // overloaded function has no type of its own to deduce from.
    return constructor;
}

class ConstructorTrial : public OpenFile {
protected:
    // Each constructor gets fresh arguments, and failures don't stop the loop, so one run reports
    // all faulty constructors. The recorder has to exist before the call to catch its warnings.
    void tryAll(std::initializer_list<Constructor> constructors) {
        for (const Constructor& constructor : constructors) {
            SCOPED_TRACE(constructor.entity);
            TrialArguments arguments(*file, constructor.entity, constructor.attributeNames);
            DiagnosticRecorder recorder;
            const IFCAnyHandle created = constructor.call(*file, arguments);
            EXPECT_THAT(recorder.texts(Diagnostic::Warning), ::testing::IsEmpty());
            EXPECT_EQ(arguments.actual(created), arguments.expected());
        }
    }

    // Opened for each test after the base class has been constructed, so tests can create entities
    // at once. Tests of the behaviour without a transaction commit it first.
    IFCTransaction transaction{*file};
};
