// What stands on slide after slide, as a tab beside the headlines, keeps one colour on all of them. Each slide finds
// new colours by itself, from all that it shows. What is equal to such a thing on its slide goes with it. So do the
// words of headlines, and of names beside them, which needn't be titles.
#pragma once

#include "zenpando/beautify/apply/memory/colours/cards/equal_cards.h"
#include "zenpando/beautify/apply/memory/colours/cards/headed_cards.h"
#include "zenpando/beautify/apply/memory/colours/cards/lone_marks.h"
#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"
#include "zenpando/beautify/apply/memory/colours/cards/white_signs.h"
#include "zenpando/beautify/apply/memory/colours/deck_tones.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_like_art.h"
#include "zenpando/beautify/apply/memory/colours/drawings/pictured_forms.h"
#include "zenpando/beautify/apply/memory/colours/words_on_art.h"
#include "zenpando/theme/colour/joined_pictures.h"

#include "host/base/result.h"

#include <QColor>

#include <map>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

class NamedColors;
class _Slide;

class RepeatedColors
{
public:
    explicit RepeatedColors(const std::vector<_Slide*>& slides); // as they are seen before a change

    // When all have their colours: what was alike takes the one that most of it has, wherever it can be seen and its
    // words can be read. Inside the caller's step.
    HRESULT keep() const;

private:
    HRESULT keepAll() const;
    HRESULT keepThings(std::set<const Shape*>& changed) const;
    void addWords(_Slide& slide, const NamedColors& named);
    HRESULT keepWords() const;
    void addHeadline(_Slide& slide, const NamedColors& named);

    using Look = std::tuple<int, int, int, int, QRgb>;                // place, size and colour
    std::map<Look, std::vector<std::pair<_Slide*, int>>> m_things;    // by the ids of their shapes
    std::map<Look, std::vector<std::pair<_Slide*, int>>> m_words;     // in one colour of their own
    std::map<QRgb, std::vector<std::pair<_Slide*, int>>> m_headlines; // by colour, titles or in boxes
    size_t m_slides = 0;
    std::vector<std::pair<_Slide*, EqualCards>> m_equal;
    std::vector<std::pair<_Slide*, LoneMarks>> m_marks;
    std::vector<std::pair<_Slide*, HeadedCards>> m_headed;
    std::vector<std::pair<_Slide*, TintedBoxes>> m_tinted;
    std::vector<std::pair<_Slide*, WhiteSigns>> m_signs;
    struct Art {
        _Slide* slide;
        theme_color::JoinedPictures pictures;
        DrawnLikeArt drawn;
    };
    std::vector<Art> m_art;
    PicturedForms m_forms;
    std::vector<std::pair<_Slide*, WordsOnArt>> m_onArt;
    DeckTones m_tones;
};
