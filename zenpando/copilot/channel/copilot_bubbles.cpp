#include "zenpando/copilot/channel/copilot_bubbles.h"

#include <QHash>
#include <QJsonArray>

#include <initializer_list>
#include <utility>

namespace
{

QString modeName(RErazodoImageMode mode)
{
    static const QStringList names{"default", "overflow_clipping", "proportional_scaling", "fixed_size"};
    return names.value(int(mode));
}

template<typename Item, typename Write>
QJsonArray arrayOf(const QVector<Item>& items, Write write)
{
    QJsonArray array;
    for (const Item& item : items)
        array.append(write(item));
    return array;
}

QJsonObject toJson(const RErazodoGraphicData& graphic)
{
    QJsonObject json{{"title", graphic.title},
                     {"content", graphic.content},
                     {"default_selected_id", graphic.defaultSelectedId},
                     {"mode", modeName(graphic.mode)}};
    if (graphic.column > 0)
        json["column"] = graphic.column;
    json["images"] = arrayOf(graphic.images, [](const copilotprotocol::reply::GraphicImg& image) {
        return QJsonObject{
            {"id", image.id}, {"src", image.url}, {"origin_meta_data", QJsonObject::fromVariantMap(image.extra)}};
    });
    return json;
}

QJsonObject toJson(const RErazodoLinkTextData& text)
{
    const QJsonArray areas = arrayOf(text.linkAreas, [](const RErazodoLinkArea& area) {
        return QJsonObject{{"key", area.key},
                           {"idx", area.idx},
                           {"length", area.length},
                           {"origin_meta_data", QJsonObject::fromVariantMap(area.originMetaData)},
                           {"style_type", area.styleType},
                           {"extra_style", area.extraStyle}};
    });
    return {{"content", text.content}, {"linkArea", areas}};
}

QJsonObject toJson(const RErazodoListViewData& view)
{
    const QJsonArray items = arrayOf(view.items, [](const RErazodoListItem& item) {
        return QJsonObject{{"key", item.key},
                           {"content", item.content},
                           {"origin_meta_data", QJsonObject::fromVariantMap(item.originMetaData)}};
    });
    return {{"title", view.title}, {"title_icon", view.titleIcon}, {"list", items}};
}

QJsonObject toJson(const RErazodoMarkdownData& markdown)
{
    const QJsonArray refs = arrayOf(markdown.refs, [](const RErazodoMarkdownRef& ref) {
        return QJsonObject{{"key", ref.key},
                           {"content", ref.content},
                           {"type", ref.type},
                           {"extra_style", ref.extraStyle},
                           {"origin_meta_data", QJsonObject::fromVariantMap(ref.originMetaData)}};
    });
    return {{"content", markdown.content}, {"refs", refs}};
}

void insertTexts(QJsonObject& json, std::initializer_list<std::pair<const char*, QString>> texts)
{
    for (const auto& [key, text] : texts)
        if (!text.isEmpty())
            json[QLatin1String(key)] = text;
}

template<typename Button>
void insertChildren(QJsonObject& json, const QVector<Button>& children);

QJsonObject toJson(const RErazodoActionButton& button)
{
    QJsonObject json;
    insertTexts(
        json,
        {{"text", button.text}, {"icon", button.icon}, {"action_key", button.actionKey}, {"attrs", button.attrs}});
    insertChildren(json, button.children);
    return json;
}

QJsonObject toJson(const RErazodoCustomButton& button)
{
    QJsonObject json{{"side", button.side}, {"style_type", button.styleType}, {"keep_panel", button.keepPanel}};
    insertTexts(json, {{"text", button.text},
                       {"icon", button.icon},
                       {"action_key", button.actionKey},
                       {"action_tips", button.actionTips},
                       {"attrs", button.attrs}});
    insertChildren(json, button.children);
    return json;
}

template<typename Button>
void insertChildren(QJsonObject& json, const QVector<Button>& children)
{
    QJsonArray nodes;
    for (const Button& child : children)
        if (const QJsonObject node = toJson(child); !node.isEmpty())
            nodes.append(node);
    if (!nodes.isEmpty())
        json["child_nodes"] = nodes;
}

void insertButton(QJsonObject& panel, const QString& side, const RErazodoSimpleButton& simple,
                  const RErazodoActionButton& action)
{
    if (!simple.text.isEmpty())
        panel[side] = QJsonObject{{"icon", simple.icon}, {"text", simple.text}};
    if (const QJsonObject json = toJson(action); !json.isEmpty())
        panel[side] = json;
}

} // namespace

QString templateName(RErazodoBubbleTemplate type)
{
    using Template = RErazodoBubbleTemplate;
    static const QHash<int, QString> names{
        {int(Template::Text), "text"},
        {int(Template::Image), "image"},
        {int(Template::Graphic), "graphic"},
        {int(Template::LinkText), "link_text"},
        {int(Template::Article), "article"},
        {int(Template::ListView), "list_view"},
        {int(Template::RichListView), "rich_list_view"},
        {int(Template::SuggestQuestion), "suggest_question"},
        {int(Template::Retry), "retry"},
        {int(Template::Loading), "loading"},
        {int(Template::InsightAnalysis), "insight_analysis"},
        {int(Template::QuestionAnswer), "question_answer"},
        {int(Template::TabroInsightConclusion), "tabro_insight_conclusion"},
        {int(Template::InsightRecommend), "insight_recommend"},
        {int(Template::TabroInsightScanning), "tabro_insight_scanning"},
        {int(Template::TabroInsightEditIndustry), "tabro_insight_edit_industry"},
        {int(Template::Markdown), "markdown"},
    };
    return names.value(int(type), QStringLiteral("templateUnknown"));
}

QJsonValue bubbleDataToJson(const RErazodoBubbleData& data)
{
    switch (data.type) {
    case RErazodoBubbleTemplate::Text:
        return data.text;
    case RErazodoBubbleTemplate::Image:
        return data.image;
    case RErazodoBubbleTemplate::Graphic:
        return toJson(data.graphic);
    case RErazodoBubbleTemplate::LinkText:
        return toJson(data.linkText);
    case RErazodoBubbleTemplate::Article:
        return QJsonObject{{"title", data.article.title}, {"content", data.article.content}};
    case RErazodoBubbleTemplate::ListView:
        return toJson(data.listView);
    case RErazodoBubbleTemplate::Retry:
        return data.retry;
    case RErazodoBubbleTemplate::Loading:
        return data.loading;
    case RErazodoBubbleTemplate::Markdown:
        return toJson(data.markdown);
    default:
        return QJsonValue::Undefined;
    }
}

QJsonObject decisionPanelToJson(const RErazodoDecisionPanel& panel)
{
    QJsonObject json;
    insertButton(json, "positive", panel.positive, panel.positiveAction);
    insertButton(json, "negative", panel.negative, panel.negativeAction);
    if (!panel.customButtons.isEmpty())
        json["custom_buttons"] =
            arrayOf(panel.customButtons, [](const RErazodoCustomButton& button) { return toJson(button); });
    return json;
}
