// The classifiers' answers as trees of content. False: no tree could be made. What names no shape is left out.
#pragma once

#include "zenpando/beautify/recognition/answers/classifieranswercontext.h"
#include "zenpando/beautify/recognition/answers/unit_diagrams.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"

#include <QJsonArray>
#include <QJsonDocument>

class ShapeRange;

namespace beautify_ai_recognize
{

QJsonArray answersOf(const QJsonDocument& reply); // one for each page; none when the reply tells of a failure
void setRootDescribeType(beautify_common_data::Root& root, beautify_common_data::DescribeType type); // drops its node

// The page with the diagrams that it is known to have. It has one title, one date and so on; its pictures come last.
bool parsePageShapes(ClassifierAnswerContext& context, _Slide& slide, const QJsonValue& answer,
                     beautify_common_data::Root& root, const QSize& imageSize, const ShapeGuids& guids);
bool parsePageAnswer(ClassifierAnswerContext& context, _Slide& slide, const QJsonDocument& reply,
                     beautify_common_data::Root& root, const QSize& imageSize, const ShapeGuids& guids);
// In the order of the answer, with nothing merged. Without guids the shapes are called by their ids.
bool parsePageShapesForTags(ClassifierAnswerContext& context, _Slide& slide, const QJsonValue& answer,
                            beautify_common_data::Root& root, const QSize& imageSize, ShapeGuids guids,
                            bool skipUnitNodes);

// Gives the texts of the answer their "shape_ids": by these they are found when they have moved.
void annotateShapeIds(ClassifierAnswerContext& context, _Slide& slide, QJsonObject& answer, const QSize& imageSize);
beautify_common_data::PageType pageTypeOfAnswer(const QJsonValue& answer);
QString extractYear(const QString& line);

// The points of one text. The shape is needed only when the words are not to come from the answer.
struct TextDiagramSource {
    const ShapeRange* shapes = nullptr;
    bool usePositionText = true;
    QString shapeGuid;
    QString attachmentId;
};
bool parseTextDiagramAnswer(ClassifierAnswerContext& context, const QJsonDocument& reply,
                            beautify_common_data::Diagram& diagram, int* itemCount,
                            const TextDiagramSource& source = {});
bool buildTextDiagramData(ClassifierAnswerContext& context, const QJsonDocument& reply, QJsonObject* out,
                          int* itemCount, const TextDiagramSource& source = {});

} // namespace beautify_ai_recognize
