// The scale of drawings that don't say theirs.
#pragma once

// Patterns on paper keep their size there, and a file has none for them. They are written as in drawings at 1:100.
inline constexpr double kPaperScale = 100;
