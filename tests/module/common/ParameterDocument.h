// A base of fixtures: a document with an element and an element type, to which tests add parameters.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"

struct ParameterDocument {
    struct Thing final : ElementKind<Thing> {};
    struct ThingType final : ElementKind<ThingType, ElementType> {};

    // Adds a project parameter. With a property set, it counts as imported.
    void addParameter(Element& element, const char* name, const ParameterValue& value,
                      ElementId group = PG_IDENTITY_DATA, const char* propertySet = "") {
        const ParamType type = value.isString()    ? ParamType::Text
                               : value.isInteger() ? ParamType::Integer
                                                   : ParamType::Value;
        const ParamElem& parameter = document.add(std::make_unique<ParamElemProject>(
            ParamDef{.caption = name, .type = type, .group = group, .propertySet = propertySet}));
        EXPECT_EQ(element.addParam(parameter.getId(), value), 0) << name;
    }
    void addParameter(Element& element, const char* name, const char* text, ElementId group = PG_IDENTITY_DATA) {
        addParameter(element, name, ParameterValue(AString(text)), group);
    }

    ADocument document;
    Thing& thing = document.add(std::make_unique<Thing>());
    ThingType& type = document.add(std::make_unique<ThingType>());
};
