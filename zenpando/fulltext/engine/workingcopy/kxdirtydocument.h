// A working copy of a presentation. Slides are copied out when they are first asked for, changed there while the user's
// own stay as they are, and written back in one step. The copies have the ids of their slides, and of their shapes.
//
// Indexes count from 0 and mean the slides as they stood when the source was set: slides that the user moves meanwhile
// keep theirs.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/slides/slidereference.h"

#include <QMap>

#include <memory>
#include <vector>

class SlideRange;
class _Master;
class _Presentation;
class _Slide;

class KxDirtyDocument
{
public:
    explicit KxDirtyDocument(_Presentation* source = nullptr);
    ~KxDirtyDocument(); // closes the working presentation
    KxDirtyDocument(const KxDirtyDocument&) = delete;
    KxDirtyDocument& operator=(const KxDirtyDocument&) = delete;

    _Presentation* sourcePresentation() const; // null without one, and once it is closed
    // Where slides come from and go back to. Copies that are there stay, and go to the slides with their ids.
    void setSourcePresentation(_Presentation* source);

    _Slide* sourceSlide(int index) const;      // wherever it stands by now; null when it is gone
    int indexOfSourceSlide(int slideId) const; // -1 for an unknown one

    // Hidden, with the source's slide size; it holds the copies in the order of their indexes. Null on failure.
    _Presentation* workingPresentation();

    _Slide* dirtySlide(int index);               // the copy, made at the first call. Null on failure
    _Slide* existingDirtySlide(int index) const; // null when it was not copied
    int dirtyPosition(int index) const;          // of the copy in the working presentation, from 0; -1 without one
    bool hasDirtySlides() const { return !m_dirty.empty(); }
    std::vector<int> dirtySlideIndexes() const;

    // Slides that share a master in the source share one here, also when that has changed since the first of them came.
    int sourceMasterOf(int workingMasterId) const;        // the id of the master that it came from; -1 if unknown
    void noteMasterCopy(int workingMasterId, int copyId); // a master was copied inside the working presentation
    bool takeCopyDuration(qint64* ms);                    // of the last copy; once

    // A slide from elsewhere becomes the copy of a source slide.
    HRESULT insertSlideToDirty(int index, _Presentation* other, int otherIndex);
    void resetInsertCount();               // from now on the insertions so far can't be taken back
    HRESULT undoInsertedSlides(int index); // with what they replaced
    void setPriorDocument(KxDirtyDocument* prior) { m_prior = prior; } // it outlives this or is replaced
    HRESULT copyPriorSlide(int index); // the other's copy becomes ours. S_FALSE: it has none

    HRESULT removeDirtySlides(const std::vector<int>& indexes); // in any order
    HRESULT removeDirtySlide(int index) { return removeDirtySlides({index}); }
    HRESULT keepDirtySlides(const std::vector<int>& indexes); // all others go
    HRESULT clearDirtySlides();

    // The copies take the places of their slides, as one step or a part of the caller's. Slides that are gone, or that
    // the user has changed since they were copied, stay as they are. E_FAIL when that is all of them.
    HRESULT applySlides(const std::vector<int>& indexes);
    HRESULT applyAllSlides() { return applySlides(dirtySlideIndexes()); }
    const std::vector<int>& appliedSlideIndexes() const { return m_applied; } // by the last of these calls

private:
    struct Dirty {
        int index;
        int slideId;           // of the source slide, and of its copy
        SlideReference source; // as it was copied, or written back
        SlideReference former; // as it was before that: the caller may take the writing back
    };
    struct Insertion {
        int index;
        std::unique_ptr<_Presentation> former; // with what was replaced as its only slide; null without that
        SlideReference formerSource;
    };

    size_t placeOf(int index) const; // in the list, where it is or would be
    bool isDirty(int index) const;
    HRESULT setCopy(int index, _Slide& slide, const SlideReference& source, const QString& step);
    HRESULT joinMaster(_Slide& copy, const _Master* source);
    void forgetGoneMasters();
    HRESULT preserveDesigns(const std::vector<_Slide*>& slides, const std::vector<_Slide*>& copies) const;

    _Presentation* m_source = nullptr;
    std::weak_ptr<const void> m_sourceLife;
    std::vector<int> m_sourceIds; // by index
    std::unique_ptr<_Presentation> m_working;
    std::vector<Dirty> m_dirty; // by index; the k-th one's copy is the k-th slide of the working presentation
    std::vector<int> m_applied;
    QMap<int, int> m_masters;      // from ids of the working presentation to those of the source
    QMap<int, int> m_masterCopies; // the other way round, the first copies only
    KxDirtyDocument* m_prior = nullptr;
    std::vector<Insertion> m_insertions;
    qint64 m_copyDuration = -1; // ms
};

// A copy of a slide takes the place of another one, which keeps its id. Wholly or not at all. Positions count from 0.
HRESULT insertSlideCopy(_Presentation* presentation, int position, _Presentation* other, int otherPosition);
// The same for several slides in a row.
HRESULT applySlideRun(_Presentation* presentation, int first, int last, _Presentation* other, int otherFirst,
                      int otherLast);
