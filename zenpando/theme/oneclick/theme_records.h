// What the steps of a theme change hand to each other, from the recommendation to the apply. All are values.
#pragma once

#include <QHash>
#include <QVariantMap>
#include <QVector>

#include <limits>
#include <memory>

namespace slide_theme
{

struct ThemeErrorInfo {
    static constexpr qint64 noCode = std::numeric_limits<qint64>::min();

    qint64 code = noCode; // of the request that failed
    QString errorMsg;
    QString description; // where it arose
};

struct ThemeFontInfo {
    int mb_id = -1;
    int font_type = 1;
    int use_type = 1;
    QString resource_name;
    QString md5;
    int file_size = 0;
    QString storage_url;
};
using ThemeFontInfos = QVector<ThemeFontInfo>;

// What a recommendation asks for.
struct ThemeStyle {
    quint8 styleIndex = 0;
    quint8 colorIndex = 0;
    quint8 extra = 0;
};

// What a recommendation names. A caller who names the theme himself may give the two maps, too.
struct RecommendFetchSimplifyData {
    int templateId = -1;
    int tdx = -1;
    QString name;
    int mobanType = -1;     // 1: free
    QVariantMap fontScheme; // parameters of its request; empty: nothing to fetch
    QVariantMap color;
};

// For the telemetry.
struct CollectInfo {
    QString firstEntry;
    QString secondEntry;
    QString colorName;
    int fileType = -1;
    bool flag = false;
};

struct ThemeTemplateFetchData : RecommendFetchSimplifyData, CollectInfo {
    ThemeFontInfos fonts;
    int templateFileId = -1;
    QString md5;
    QString storageUrl;
    int fileSize = 0;
    QString fileKey;
    QString replyText;
    bool isProfessional = false;
    bool isBlankDocument = false; // when the fetch began
};

// The file of a theme's contents page for one number of items.
struct ThemeTemplateParam {
    QString storageUrl;
    QString md5;
    QString keyText; // empty until the file has come
    int fileSize = 0;
    int templateId = 0;
    int itemCount = 0;
    QByteArray byteKey;
};
using ThemeTemplateParams = QHash<int, std::shared_ptr<ThemeTemplateParam>>; // by the number of items

struct ThemeContentsResponseData {
    QString templateId;
    ThemeTemplateParams params;
    QString replyText;
    bool isProfessional = true;
};

// In the form of the template service's download reply, so that the apply reads all themes in one way.
QVariantMap toTemplateInfoMap(const ThemeTemplateFetchData& data);
QVariantMap toFontsMap(const ThemeTemplateFetchData& data);

} // namespace slide_theme
