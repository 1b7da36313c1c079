#include "host/document/smartart.h"

#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/package/package.h"
#include "host/text/textcontent.h"

#include <QMap>

#include <algorithm>
#include <map>
#include <string_view>

namespace
{

QString categoryName(const QString& stored)
{
    static const QMap<QString, QString> names = {
        {"list", "List"},           {"process", "Process"},           {"cycle", "Cycle"},     {"pyramid", "Pyramid"},
        {"hierarchy", "Hierarchy"}, {"relationship", "Relationship"}, {"picture", "Picture"}, {"matrix", "Matrix"}};
    return names.value(stored);
}

// The data is a list of points, and one of the lines between them.
class PointReader
{
public:
    explicit PointReader(pugi::xml_node model)
    {
        for (const pugi::xml_node point : model.child("dgm:ptLst").children("dgm:pt")) {
            const std::string_view kind = point.attribute("type").as_string("node");
            if (kind == "doc")
                document = point;
            else if (kind == "node" || kind == "asst")
                m_points.emplace(point.attribute("modelId").value(), point);
        }
        for (const pugi::xml_node line : model.child("dgm:cxnLst").children("dgm:cxn"))
            if (std::string_view(line.attribute("type").as_string("parOf")) == "parOf")
                m_lines.emplace(line.attribute("srcId").value(), line);
    }

    std::vector<SmartArtNode> below(pugi::xml_node parent, int depth = 0)
    {
        constexpr int deepest = 50;
        if (depth == deepest)
            return {};
        std::vector<pugi::xml_node> lines;
        const auto [first, last] = m_lines.equal_range(parent.attribute("modelId").value());
        std::transform(first, last, std::back_inserter(lines), [](const auto& entry) { return entry.second; });
        std::stable_sort(lines.begin(), lines.end(), [](pugi::xml_node a, pugi::xml_node b) {
            return a.attribute("srcOrd").as_int() < b.attribute("srcOrd").as_int();
        });
        std::vector<SmartArtNode> nodes;
        for (const pugi::xml_node line : lines) {
            const auto point = m_points.extract(line.attribute("destId").value()); // damaged files can go in circles
            if (point.empty())
                continue;
            const QString text = text::TextContent::read(point.mapped().child("dgm:t"), 0).text();
            nodes.push_back({text.chopped(1), below(point.mapped(), depth + 1)});
        }
        return nodes;
    }

    pugi::xml_node document;

private:
    std::map<std::string_view, pugi::xml_node> m_points;
    std::multimap<std::string_view, pugi::xml_node> m_lines;
};

} // namespace

SmartArt SmartArt::of(const Shape& shape)
{
    const package::Part* data = shape.isFree() ? nullptr : shapenode::diagramData(shape.node());
    if (!data)
        return {};
    PointReader reader(data->root());
    return {categoryName(reader.document.child("dgm:prSet").attribute("loCatId").value()),
            reader.below(reader.document)};
}
