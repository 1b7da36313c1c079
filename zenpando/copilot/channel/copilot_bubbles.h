// What an answer shows in a chat: a text, cards, a list, and the buttons by which the user decides.
#pragma once

#include "host/addons/aibeautifycopilot.h"

#include <QJsonObject>
#include <QVector>

enum class RErazodoBubbleTemplate : int {
    Text,
    Image,
    Graphic, // a row of cards
    LinkText,
    Article,
    ListView,
    RichListView,
    SuggestQuestion,
    Retry,
    Loading,
    InsightAnalysis = 11,
    QuestionAnswer,
    TabroInsightConclusion,
    InsightRecommend,
    TabroInsightScanning,
    TabroInsightEditIndustry,
    Markdown
};

enum class RErazodoImageMode : int { Default, OverflowClipping, ProportionalScaling, FixedSize };

struct RErazodoGraphicData {
    QString title;
    QString content;
    QVector<copilotprotocol::reply::GraphicImg> images;
    QString defaultSelectedId;
    int column = 0; // 0: as the chat likes
    RErazodoImageMode mode = RErazodoImageMode::Default;
};

struct RErazodoLinkArea {
    QString key;
    int idx = 0; // where the link begins in the content
    int length = 0;
    QVariantMap originMetaData;
    QString styleType;
    QString extraStyle;
};

struct RErazodoLinkTextData {
    QString content;
    QVector<RErazodoLinkArea> linkAreas;
};

struct RErazodoArticleData {
    QString title;
    QString content;
};

struct RErazodoListItem {
    QString key;
    QString content;
    QVariantMap originMetaData;
};

struct RErazodoListViewData {
    QString title;
    QVector<RErazodoListItem> items;
    QString titleIcon;
};

struct RErazodoMarkdownRef {
    QString key;
    QString content;
    QString type;
    QString extraStyle;
    QVariantMap originMetaData;
};

struct RErazodoMarkdownData {
    QString content;
    QVector<RErazodoMarkdownRef> refs;
};

// Only the member of its template counts.
struct RErazodoBubbleData {
    RErazodoBubbleTemplate type = RErazodoBubbleTemplate::Text;
    QString text;
    QString image;
    RErazodoGraphicData graphic;
    RErazodoLinkTextData linkText;
    RErazodoArticleData article;
    RErazodoListViewData listView;
    QString retry;
    QString loading;
    RErazodoMarkdownData markdown;
};

struct RErazodoSimpleButton {
    QString icon;
    QString text;
    QString functionCode;
};

struct RErazodoActionButton {
    QString text;
    QString icon;
    QString actionKey;
    QString attrs;
    QVector<RErazodoActionButton> children;
};

struct RErazodoCustomButton {
    bool keepPanel = false;
    QString text;
    QString icon;
    QString actionKey;
    QString actionTips;
    QString attrs;
    QVector<RErazodoCustomButton> children;
    QString side;
    QString styleType;
};

// Buttons without a text are left out. An action button stands in place of the simple one.
struct RErazodoDecisionPanel {
    RErazodoSimpleButton positive;
    RErazodoSimpleButton negative;
    RErazodoActionButton positiveAction;
    RErazodoActionButton negativeAction;
    QVector<RErazodoCustomButton> customButtons;
};

QString templateName(RErazodoBubbleTemplate type);
QJsonValue bubbleDataToJson(const RErazodoBubbleData& data); // undefined for templates without data
QJsonObject decisionPanelToJson(const RErazodoDecisionPanel& panel);
