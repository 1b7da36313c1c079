// Which tags the shapes of a recognised page are to get.
#pragma once

#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"

#include <QVector>

class _Slide;

namespace beautify_ai_recognize
{

struct UnitTagRecord {
    QVector<int> shapeIds;
    QVector<QPair<QString, QString>> tags;
};

struct SlideTagPlan {
    int slideId = -1;
    QString pageKind;
    QVector<UnitTagRecord> units; // no shape is in two of them
};

// The tree calls the shapes by their ids. Splitting, as SplitTexts says, changes slide and tree, inside the caller's
// step. False for a tree that is no page.
bool buildSlideTagPlan(_Slide& slide, beautify_common_data::Root& root, SlideTagPlan* plan, SplitTexts split);

// Texts that share a box get one each, where that can be done. The entries of an outline stay in theirs.
void splitSharedTextShapes(_Slide& slide, beautify_common_data::Page& page);

} // namespace beautify_ai_recognize
