// Lists the elements of each storey for people to read, except those without graphics. Lengths are in feet:
//
//   Ground, at 0.00
//     VWall   104 Brick wall   from  -0.50, -0.50,  0.00 to  30.50,  0.50, 10.00   volume    247.00
#pragma once

#include <string>

#include "host/document/model/ADocument.h"

std::string listBuilding(const ADocument& document);
