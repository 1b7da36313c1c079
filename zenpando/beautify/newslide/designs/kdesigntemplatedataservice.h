// Gives a whole presentation another design: of the template service, with a layout for each slide that it has one for,
// or of a file on this machine. Slides of the template can come along. All of it is one step. How a request goes on is
// told as the base says. One for the module: ZenPandoManager::getDesignTemplateDataService.
#pragma once

#include "zenpando/beautify/newslide/newslideplace.h"
#include "zenpando/beautify/newslide/requestsinturn.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

#include "host/base/result.h"

#include <QVector>

struct DesignRequest {
    int screenType = 2;
    bool usesSourceSlideSize = false; // the presentation takes the template's form
    bool showsDownloadWindow = false;
    int splitType = -1;      // for the service that matches
    int position = 0;        // new slides come behind so many slides of the active presentation
    QVariantMap infoCollect; // for reports
    QObject* asker = nullptr;
};

struct LocalDesign {
    QString name;
    QString path;
    QString thumbnailPath; // a png file
};

class KDesignTemplateDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KDesignTemplateDataService(QObject* parent = nullptr);

    // The page has matched the presentation already: "design" and "slides".
    void beautifyDocumentWithMatchTemplate(const DesignRequest& request, const QVariantMap& match,
                                           const QVariantMap& files = {});
    // The service matches. "sids" are the template's slides; those at the chosen places, or else the first ones of the
    // chosen kinds, are inserted.
    void beautifyDocumentWithSpecialTemplate(const DesignRequest& request, const QVariantMap& templateInfo,
                                             const QVector<int>& selectedSlides = {},
                                             const QStringList& selectedTypes = {});
    // What templates are matched by: "aspectRatio" and "slides".
    QVariantMap getActivedDocumnentBeautifyInfo() const;

    // All files are here already: "file_name" and "file_key" of the design and of the "slides" that are inserted.
    bool applyDesignTemplateFromMap(const QVariantMap& info);
    HRESULT beautifyDocumentWithLocalTemplate(const QVariantMap& info); // "templatePath"
    HRESULT applyLocalDesignFile(const QString& path);

    const QVector<LocalDesign>& localDesignList(); // those of this installation that have a thumbnail
    // "thumbPath" (a png in Base64, whatever its name says) and "templatePath". Pages count from 1.
    QVariantList localDesignThumbnails(int page, int pageSize);

    int operationCode() override { return 5; }
    Records templateInfos() override; // that have a file
    bool collectSlideCanvasInfo(QJsonArray& infos) override; // of slides that stay as they are

protected:
    Records templateInfosById(const QString& id) override;
    void onHttpAccessSuccess(const KPomraCommonHttpAccess& access) override;
    void onHttpAccessError(const KPomraCommonHttpAccess& access) override;
    bool applyTemplate() override;

private:
    void start(const DesignRequest& request, const std::function<void()>& ask);
    void keepDocument(int position);
    void readMatch(const QVariantMap& match, int slideFileType);
    KMatchTemplateInfo& addInsertedSlide(const QVariantMap& design, const QVariantMap& slide);
    void fetchFiles();

    void requestTemplateDetail(const QString& id);
    void parseTemplateDetail(const QByteArray& reply);
    void prepareSpecialSlides(const QVariantList& slides);
    void requestAllMatchTemplateInfo();
    void parseAllMatchTemplateInfo(const QByteArray& reply);

    HRESULT applyDesignTemplate();
    HRESULT applyDesign(_Presentation& presentation);
    HRESULT insertChosenSlides(_Presentation& presentation);

    using RecordList = std::vector<std::unique_ptr<KMatchTemplateInfo>>;
    RecordList m_matched;  // one for each slide of the presentation, or none
    RecordList m_inserted; // slides of the template that come along
    QVector<int> m_slideIds; // of the presentation when it was matched
    NewSlidePlace m_place;

    QVariantMap m_special; // the template that the service matches
    QVector<int> m_selectedSlides;
    QStringList m_selectedTypes;
    int m_splitType = -1;
    bool m_usesSourceSlideSize = false;
    QVariantMap m_infoCollect;
    QVector<LocalDesign> m_localDesigns;
    RequestsInTurn m_turns;
};
