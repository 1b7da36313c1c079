// Diagrams that a slide is known to have go into its tree as they are, and their shapes stay out of all else.
#pragma once

#include "zenpando/document/commontree/treenode.h"

#include <QMap>

#include <set>

class KBeautifySlide;
class KPandoBeautifyUnit;
class _Slide;

namespace beautify_ai_recognize
{

using ShapeGuids = QMap<int, QString>; // what a tree calls the shapes, by their ids

std::set<int> collectGraphicUnitShapeIds(_Slide& slide);

struct AppendedDiagrams {
    std::set<const KPandoBeautifyUnit*> units;
    std::set<int> shapeIds; // of the shapes that their nodes stand for
};
AppendedDiagrams appendDiagrams(beautify_common_data::ContainerNode& container, const ShapeGuids& guids,
                                const QString& attachmentId, const KBeautifySlide& units);

// Both answer the ids of the shapes that the new nodes stand for. The first goes by tags, the second looks for itself.
std::set<int> appendTaggedDiagrams(beautify_common_data::ContainerNode& container, const ShapeGuids& guids,
                                   const QString& attachmentId, _Slide& slide);
std::set<int> appendRecognizedDiagrams(beautify_common_data::ContainerNode& container, const ShapeGuids& guids,
                                       const QString& attachmentId, _Slide& slide);

// All that is below the node, each before what is below itself.
void visitDescendants(const beautify_common_data::TreeNodeBase& node,
                      const std::function<void(beautify_common_data::TreeNodeBase&)>& visit);

} // namespace beautify_ai_recognize
