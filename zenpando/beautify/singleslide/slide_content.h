// What single-slide beautify asks of a slide and of the tree of its content.
#pragma once

#include "host/base/result.h"

#include <QString>

class _Slide;

namespace beautify_common_data
{
class Page;
class Root;
} // namespace beautify_common_data

bool isBlankSlide(_Slide* slide); // nothing but the empty placeholders of an ordinary layout; false without a slide

// The notes with their formats and links. Stands inside the caller's step.
HRESULT copyNotes(_Slide& source, _Slide& target);

// Null when the tree describes something else.
const beautify_common_data::Page* pageOf(const beautify_common_data::Root& root);
QString pageTypeName(const beautify_common_data::Root& root); // "title", "contents", "sectionTitle", "text", "endPage"
int countPageItems(const beautify_common_data::Root& root);   // of its first diagram; 0 without one, else at least 1
