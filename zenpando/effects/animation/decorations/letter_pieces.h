// A title whose letters come one by one: each visible letter has a shape of its own, right behind the title and just
// over its place there. Inside the caller's step.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"
#include "host/text/textbody.h"

#include <QString>

#include <functional>
#include <vector>

// Whole letters, with their accents; blanks are none.
std::vector<text::TextSpan> visibleLetters(const QString& text);

// Makes the shapes and links them with the title, in place of older links. They look like the title's letters and have
// no effects but those that the function gives them.
using AnimatePiece = std::function<HRESULT(drawing::AbstractShape& piece)>;
HRESULT createCharacterCopies(drawing::AbstractShape& title, const AnimatePiece& animate,
                          BEAUTIFYDOCUMENT::DrawingShapes* pieces = nullptr);

// Each over its letter again, where the title now stands. S_FALSE: they are there.
HRESULT placeCharacterCopies(drawing::AbstractShape& title, const BEAUTIFYDOCUMENT::DrawingShapes& pieces);

// As it reads and looks now.
bool showLettersOf(const BEAUTIFYDOCUMENT::DrawingShapes& pieces, drawing::AbstractShape& title);
