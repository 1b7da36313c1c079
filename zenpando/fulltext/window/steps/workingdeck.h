// The working copy of a whole deck, with what makes it a result: the slides that have changed, the design that the last
// theme gave them, and the way back into the user's document. Slides count from 0 here.
#pragma once

#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include <QStringList>

#include <set>

class Design;

namespace fulltext_beautify
{

class WorkingDeck
{
public:
    // What slides show that haven't changed: standard layouts prepare them for a theme, and are no result.
    enum class Ground { UsersOwn, StandardLayouts };

    explicit WorkingDeck(_Presentation* source);
    ~WorkingDeck();

    KxDirtyDocument& document() const { return *m_document; }
    _Presentation* source() const { return m_document->sourcePresentation(); }
    _Presentation* working() const { return m_document->workingPresentation(); }
    int slideCount() const;
    std::vector<int> allSlides() const;
    _Slide* slide(int index) const { return m_document->dirtySlide(index); }
    _Slide* usersSlide(int index) const; // as it was before any result was saved in the document
    QString slideType(int index) const { return m_slideTypes.value(index); }
    void readSlideTypes();

    void keepStandardLayouts(); // all slides stand on them now
    _Presentation* standardLayouts() const;
    HRESULT setGround(Ground ground);
    bool isOnlyPrepared(int index) const;

    void noteChanged(int index) { m_changed.insert(index); }
    void noteAllChanged();
    bool hasResult() const { return !m_changed.empty(); }
    bool giveBack(int index); // the user's own slide

    Design* keptDesign() const;
    // It stays while single slides leave it. Answers the slides that keep the user's own look.
    std::vector<int> keepDesignOfTheme();
    bool applyMostUsedDesign(int index);

    bool applyToDocument(); // as one step in the user's list
    bool save(const QString& path, int format);

private:
    std::vector<int> giveBackLayoutPictures();
    Design* mostUsedDesign() const;
    HRESULT applyResult();

    const std::unique_ptr<KxDirtyDocument> m_document;
    std::unique_ptr<KxDirtyDocument> m_layouts; // the working copy as it was on standard layouts
    std::unique_ptr<_Presentation> m_former;    // the user's presentation before a result was saved in it
    // The slides that have a theme, a design, colours or fonts. Only they are a result.
    std::set<int> m_changed;
    Ground m_ground = Ground::UsersOwn;
    Design* m_keptDesign = nullptr;
    QStringList m_slideTypes;
};

} // namespace fulltext_beautify
