// Colours that say something whatever the look: a red that stands out from the deck's hue, the states of a table, steps
// that grow urgent, a drawn tree or face, words that are told apart as in a key or speak of a ring on a picture. What
// was dressed in the colours of the deck follows the new look. Pale cards of several colours do so together or not at
// all.
#pragma once

#include "zenpando/beautify/apply/memory/colours/cards/accents_apart.h"
#include "zenpando/beautify/apply/memory/colours/cards/lone_hues.h"
#include "zenpando/beautify/apply/memory/colours/cards/odd_colors.h"
#include "zenpando/beautify/apply/memory/colours/cards/odd_words.h"
#include "zenpando/beautify/apply/memory/colours/cards/pale_sets.h"
#include "zenpando/beautify/apply/memory/colours/cards/shade_ramps.h"
#include "zenpando/beautify/apply/memory/colours/cards/turned_reds.h"
#include "zenpando/beautify/apply/memory/colours/color_relations.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_things.h"
#include "zenpando/beautify/apply/memory/colours/drawings/gradient_hues.h"
#include "zenpando/beautify/apply/memory/colours/drawings/hiding_boxes.h"
#include "zenpando/beautify/apply/memory/colours/drawings/inked_figures.h"
#include "zenpando/beautify/apply/memory/colours/drawings/line_relations.h"
#include "zenpando/beautify/apply/memory/colours/drawings/line_strengths.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/calm_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/color_samples.h"
#include "zenpando/beautify/apply/memory/colours/speaking/content_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/labels_beside.h"

#include <utility>
#include <vector>

class _Slide;

class SpeakingColors
{
public:
    // Before a change, with the user's own colours on the slide. `seen` is the slide in the look that it has: the same
    // one, or that of which it is a copy. `lines`: how they stood out in that look.
    SpeakingColors(_Slide& slide, _Slide& seen, LineStrengths lines);

    // To be asked before it is looked whether all can be seen and read: that may still need other shades.
    void keep(_Slide& slide) const;
    const colored::KeptLooks& kept() const { return m_kept; }
    // Samples, levels and warnings: after that, as a pale one on a dark page may have become as dark. Nothing else has
    // begun to warn.
    HRESULT keepSignals(_Slide& slide) const;
    HRESULT keepFigures(_Slide& slide) const { return m_figures.keep(slide); } // when all else has been corrected
    HRESULT keepSamples(_Slide& slide) const { return ::keepSamples(m_samples, slide); } // in no other shade
    void keepLabels(_Slide& slide) const;                              // when what they name has its colours
    void keepOddWords(_Slide& slide) const { m_oddWords.keep(slide); } // before it is looked whether all can be read
    HRESULT keepLabelledLines(_Slide& slide) const { return m_labels.drawLines(slide); } // when words have theirs

private:
    bool m_wasDark;
    colored::KeptLooks m_kept;
    colored::KeptLooks m_signals; // without their words
    colored::KeptLooks m_samples;
    std::vector<std::pair<int, int>> m_darkOnDark; // green and red cards, and panels beside grey ones
    std::vector<colored::KeptLooks> m_paleCards;   // equal ones
    CalmColors m_calm;
    OddColors m_oddOnes;
    OddWords m_oddWords;
    LoneHues m_loneOnes;
    AnswerColors m_answers;
    PaleSets m_paleSets;
    ShadeRamps m_ramps;
    DrawnThings m_drawn;
    HidingBoxes m_hiding;
    InkedFigures m_figures;
    ContentColors m_content;
    LineStrengths m_lines;
    LabelsBeside m_labels;
    ColorRelations m_relations;
    AccentsApart m_accents;
    LineRelations m_edges;
    GradientHues m_gradients;
    TurnedReds m_reds;
};
