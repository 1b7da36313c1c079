// A hidden presentation in which changes are tried out on copies of the user's slides. The copies keep the ids of their
// shapes.
#pragma once

#include <QHash>

#include <memory>

class _Presentation;
class _Slide;

class KxDiagramDirtyDocument
{
public:
    KxDiagramDirtyDocument();
    ~KxDiagramDirtyDocument();

    // Made at the first call, and the same afterwards; null on failure. All must be of one presentation.
    _Slide* dirtySlideOf(_Slide& source);

private:
    _Presentation* workingPresentation(_Presentation& source);

    std::unique_ptr<_Presentation> m_working;
    QHash<int, _Slide*> m_copies; // by the id of the source
};
