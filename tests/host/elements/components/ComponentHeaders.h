// The headers that tests of components need.
#pragma once

#include "host/elements/components/NewFamily.h"
#include "host/elements/project/SampleFamilies.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
