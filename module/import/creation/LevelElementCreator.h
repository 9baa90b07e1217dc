// Creates a level with its plan view and sketch plane. Most levels represent a storey of the file.
#pragma once

#include <cmath>

#include "module/import/creation/ElementCreator.h"

class LevelElementCreator final : public ElementCreator {
public:
    // The elevation is in feet.
    LevelElementCreator(AString nameInFile, double elevation, AString globalId, IFCPropertyMap properties = {})
        : ElementCreator(std::move(globalId), std::move(properties)), nameInFile_(std::move(nameInFile)),
          elevation_(elevation) {}
    ~LevelElementCreator() override;

    const AString& getNameInFile() const { return nameInFile_; }
    // Sets the name that users see if several levels have the same name in the file.
    void setShownName(AString name) { shownName_ = std::move(name); }
    double getElevation() const { return elevation_; }

    bool isValid() const override { return std::isfinite(elevation_); }

private:
    Err createInternal() override;

    AString nameInFile_, shownName_;
    double elevation_;
};
