// One slide takes a theme. A text slide keeps its content where it is and changes its layout; covers, agendas, section
// and end slides are laid out anew from the theme's slide of their kind. All of it stands inside the caller's step,
// which takes back what a failure leaves.
#pragma once

#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/designs/templatadata.h"
#include "zenpando/web/utils/telemetry.h"

#include <QHash>
#include <QVariantMap>

#include <map>

class _Slide;
struct ThemeTemplateOptions;

namespace theme_template
{

// What all slides of one change share.
struct TemplateApplyContext {
    _Presentation* templatePresentation = nullptr; // the opened file, in the size of the user's slides; may be absent
    QHash<QString, slide_theme::TemplataData> contentsTemplates; // agendas of other lengths, by their keys
    QVariantMap templateInfo;                                    // "id", "name"
    QVariantMap templateData;                                    // "style", "colors"
    bool colorSchemeApplied = false;
    // By the ids of their slides: how these looked before anything was done to the deck. Others are looked at when
    // their turn comes.
    std::map<int, SlideMemory> colorsBefore;
    std::unique_ptr<FormerSlides> former; // null where no slide gets new shapes
};

struct SlideOutcome {
    bool removedFlag = false; // a picture or decoration that filled the slide went
    bool overlapFlag = false; // a placeholder and another shape lie on each other now
};

// Each may be null.
struct SlideApplyExtras {
    const ThemeTemplateOptions* options = nullptr;
    DurationMap* durations = nullptr;
    SlideOutcome* outcome = nullptr;
};

struct TemplatePage {
    QString kind;                     // empty: nothing is known of the slide, and it takes the design as it is
    _Slide* referenceSlide = nullptr; // the theme's slide of this kind
    int sectionNumber = 0;
    int contentsItemCount = 0;
    int contentsOffset = 0;   // items on the agendas before it
    QString contentsKey = {}; // of contentsTemplates, or a path; empty: the theme's own agenda
};

// The design is the theme's, as it was imported into the slide's presentation.
HRESULT applyTemplateSlide(TemplateApplyContext& context, _Slide& slide, Design& design,
                           const SlideApplyExtras& extras = {});
HRESULT applyTemplateSlideOfKind(TemplateApplyContext& context, _Slide& slide, Design& design, const TemplatePage& page,
                                 const SlideApplyExtras& extras = {});

} // namespace theme_template
