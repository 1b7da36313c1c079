// What the services of new slides, layouts and designs have in common about templates.
#pragma once

#include "host/base/result.h"

#include <QVariantMap>

class SlideRange;
class _Presentation;
struct KMatchTemplateInfo;
struct NewSlidesChoice;

namespace TemplateFile
{
constexpr int Slide = 41; // its slides say which template they come from
constexpr int Design = 43;
} // namespace TemplateFile

// The question for all slides of a template, for ApiPath::TemplateDetail.
QVariantMap templateDetailBody(int templateId);
// "detail" of the answer; empty when it isn't one.
QVariantMap templateDetailOf(const QByteArray& reply);

// "dUidMap" and "sUidMap" of a match: the user's units with their partners in the template.
void readUnitPairs(const QVariantMap& match, KMatchTemplateInfo& record);

// Slides from a file of type TemplateFile::Slide name their template; if wanted, their units, too. Stands inside the
// caller's step.
HRESULT tagTemplateSlides(const SlideRange& slides, const KMatchTemplateInfo& record, bool tagsUnits);

// The template's slides come behind the first "position" ones, and name it. The choice says how; the record, which
// file. Stands inside the caller's step; events may pass afterwards.
enum class SlideLook { AsChosen, OfDeck };
HRESULT bringTemplateSlides(_Presentation& presentation, int position, const KMatchTemplateInfo& record,
                            NewSlidesChoice choice, SlideLook look);
