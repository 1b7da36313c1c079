// Which of several texts belong together: the items of the diagram that they become.
#pragma once

#include "host/document/shaperange.h"
#include "zenpando/document/commontree/diagrams.h"

#include <QJsonObject>

class _Slide;

struct TextItem {
    Shape* figure = nullptr; // "12" above "countries"; numbers that only count are left out
    std::vector<Shape*> headings;
    std::vector<Shape*> texts;
};

// As headings with their content or as a diagram that the user has drawn, else by their places: from above, side by
// side from the left.
std::vector<TextItem> textItems(_Slide& slide, const ShapeRange& shapes);
std::unique_ptr<beautify_common_data::Diagram> diagramOfItems(const std::vector<TextItem>& items);
// For the assistant: the texts in the order of the selection, and their numbers item by item.
QJsonObject tellTexts(_Slide& slide, const ShapeRange& shapes);

// Numbers of a diagram's items that don't just count them join the words of their item: the next diagram counts anew.
void keepFigures(beautify_common_data::ContainerNode& diagram, const QStringList& counters);
