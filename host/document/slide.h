#pragma once

#include "host/document/slidebase.h"

class CustomLayout;
class Design;
class SlideRange;
class Timeline;

// Transition of a slide. -2 where several slides differ, or the file names an effect that we don't know.
struct SlideTransition {
    int entryEffect = 3849; // 3849 = none
    float duration = 0;
    float advanceTime = 0;
    int speed = 0;
    int advanceOnClick = -1;
    int advanceOnTime = 0;
    int hidden = 0;
    QString sound;
    QByteArray soundData; // a wave file; without it only a sound that the slide has can be named
};

class _Slide : public SlideBase
{
public:
    _Slide(_Presentation& presentation, package::Part& part);
    ~_Slide() override;

    PageKind kind() const override { return PageKind::Slide; }
    int id() const override;
    HRESULT setId(int id); // another slide that has it gets a fresh one
    int index() const;     // from 1; 0 when free
    SlideBase* parentPage() const override;

    CustomLayout* layout() const;
    HRESULT setLayout(CustomLayout& layout);     // re-links placeholders, adds the missing ones
    HRESULT setLayoutOnly(CustomLayout& layout); // as setLayout, adds none
    Design* design() const;
    HRESULT setDesign(Design& design);
    int layoutCode() const; // -2 unset
    HRESULT setLayoutCode(int code);

    HRESULT moveTo(int index);
    HRESULT remove();
    _Slide* duplicate();
    // Takes all that the other slide holds, with its look; that one may be of any presentation and stays as it is.
    // This slide keeps its id, place, section, custom shows and the jumps that lead to it; also its notes, comments,
    // transition and hidden mark where the other has none. Its old shapes are freed.
    HRESULT replaceWith(_Slide& other);
    HRESULT select();

    SlideTransition transition() const;
    HRESULT setTransition(const SlideTransition& transition);
    Timeline& timeline();
    int commentCount() const;
    // Date, footer and number shapes of the layout are added as placeholders of the slide. Without keep they take
    // the place of the present ones.
    HRESULT AddHeadersFooters(const ShapeRange& shapes, bool keep);
    int headersFooters() const; // whether the slide has any
    HRESULT setHeadersFooters(bool on);
    QString notesText() const;
    HRESULT setNotesText(const QString& text); // makes the notes page when there is none

    int lockFlag() const;
    HRESULT clearLockFlag();

private:
    friend class Slides;
    friend class SlideRange;
    friend class _Presentation;
    pugi::xml_node listEntry() const; // p:sldId
    void setListEntry(pugi::xml_node entry);
    void writeId(int id);
    void applyLayout(CustomLayout& layout, bool addMissing);
    void applyDesign(Design& design);

    struct Private;
    std::unique_ptr<Private> d;
};

// Slides in any order; a value. Repeated slides count once for edits.
class SlideRange
{
public:
    SlideRange() = default;
    explicit SlideRange(std::vector<_Slide*> slides)
        : m_slides(std::move(slides))
    {
    }

    int count() const { return int(m_slides.size()); }
    _Slide* item(int number) const; // from 1; null outside
    const std::vector<_Slide*>& slides() const { return m_slides; }
    auto begin() const { return m_slides.begin(); }
    auto end() const { return m_slides.end(); }

    HRESULT remove();
    // Each slide takes the place's content from the other at the same number, as _Slide::replaceWith says. Jumps
    // between the others become jumps between these.
    HRESULT replaceWith(const SlideRange& others) const;
    HRESULT select();
    Design* design() const; // the common one or null
    HRESULT setDesign(Design& design);
    int layoutCode() const; // -2 when mixed
    HRESULT setLayoutCode(int code);
    SlideTransition transition() const;
    HRESULT setTransition(const SlideTransition& transition);
    int displayMasterShapes() const; // -2 when mixed
    HRESULT setDisplayMasterShapes(bool display);
    int followMasterBackground() const;
    HRESULT setFollowMasterBackground(bool follow);
    Shapes* shapes() const;        // of the only slide; null for several
    ShapeRange background() const; // of the only slide

    enum Look { TargetLook = 0, KeepLook = 1 };
    // Copies to a 0-based position of any presentation; beyond the end appends. With their look they take a design of
    // the target that is equal to theirs, which gains the layout if it has none of that name; else theirs comes along,
    // as the last. Jumps to slides that stay behind work again when the copies, or copies of them, come back.
    HRESULT copyTo(_Presentation& target, int position, SlideRange* copies, Look look = KeepLook) const;
    HRESULT applyTemplate(const QString& path);

private:
    std::vector<_Slide*> unique() const;
    std::vector<_Slide*> m_slides;
};
