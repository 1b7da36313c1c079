// The user has chosen a skin, and the page has told its pages. Text slides take the look of one page. For others the
// service is asked which page suits them; without an answer the most similar one of the skin is taken.
#pragma once

#include "zenpando/fulltext/engine/matching/kxfulltextmatchdownload.h"
#include "zenpando/online/downloads/templatedownloadrunners.h"

#include <map>

class kxChangeSkinMatchDownload : public kxFullTextMatchDownload
{
    Q_OBJECT
public:
    explicit kxChangeSkinMatchDownload(KxFullBeautifyController& controller);

protected:
    void reset() override;
    bool prepare(CommandResult& result, const QVariantMap& parameters) override;
    void matchSlide(CommandResult& result) override;
    void matchSections(const std::vector<CommandResult*>& results) override;

private:
    struct Page {
        int id = 0;
        QString type; // "title", "text", "contents", "sectionTitle" ...
        QString category;
        int number = 0;
        int itemCount = 0;
        QString url; // these two are asked for when the page is first needed
        QString md5;
        QString path; // once it has been fetched
    };
    using Pages = std::map<int, Page>; // by their ids

    Page* pageFor(const CommandResult& result);
    static Page* representativePage(Pages& pages);
    static Page* closestPage(Pages& pages, const QString& type, int itemCount);
    int contentsItemCount(const CommandResult& result) const;

    void askForSpecialPage(CommandResult& result);
    void takeSpecialPage(CommandResult& result, const QJsonValue& data, qint64 duration);
    void fetchPage(CommandResult& result, bool mayAskForAddress = true);
    void askForAddresses();
    void takeAddresses(int skin, const QJsonValue& data);
    void selectReading(const CommandResult& result) const;

    std::map<int, Pages> m_skins;             // what is known of them serves later runs, too
    QList<QPointer<CommandResult>> m_waiting; // for addresses
    bool m_isAskingForAddresses = false;
    int m_failedAddressRequests = 0;
    TemplateDownloadRunners m_pageFiles;
    TemplateDownloadRunners m_specialFiles; // made for one slide
};
