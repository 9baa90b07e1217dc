// The scale for drawings that have none.
#pragma once

// Texts and patterns have a size on paper, but files need their real size. They are written as in drawings at 1:100.
inline constexpr double kPaperScale = 100;
