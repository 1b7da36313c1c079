// What the page asks about single slides besides a pass. The answers come to the function that "callback" names.
#pragma once

#include "host/base/result.h"

#include <QJsonObject>
#include <QMap>
#include <QObject>
#include <QVariantMap>

#include <memory>
#include <vector>

class KxFullBeautifyController;
class KxGetSlidesColors;
class _Presentation;
class kxFullTextDownloadFile;
class kxFullTextMasterInfoRequest;
class kxFullTextUploadFile;

class FullBeautifyRequests : public QObject
{
public:
    explicit FullBeautifyRequests(KxFullBeautifyController& controller); // its owner
    ~FullBeautifyRequests() override;

    HRESULT requestMasterInfo(const QVariantMap& parameters);
    HRESULT uploadSlide(const QVariantMap& parameters);
    HRESULT downloadFile(const QVariantMap& parameters); // into the working copies
    void deleteFileDownload();
    HRESULT getColors(const QVariantMap& parameters);

    void forgetSlides(const std::vector<int>& slides); // what was answered about them; empty: all

private:
    struct SlideQuestion {
        int slide = -1;
        _Presentation* presentation = nullptr; // the user's, or the working one
        int position = -1;
        QString callback;
    };
    bool readSlideQuestion(const QVariantMap& parameters, SlideQuestion* question);
    void answerPage(const QString& callback, const QString& key, const QJsonValue& answer); // null: a failure
    void onDownloadFileFinished(int slide, const QString& path);

    KxFullBeautifyController& m_controller;
    std::unique_ptr<kxFullTextUploadFile> m_upload;
    std::unique_ptr<kxFullTextDownloadFile> m_download;
    std::unique_ptr<kxFullTextMasterInfoRequest> m_masterInfoRequest;
    std::unique_ptr<KxGetSlidesColors> m_colorRequest;
    QMap<int, QString> m_uploadKeys;
    QMap<int, QJsonObject> m_masterInfos;
};

int slideIndexOf(const QVariantMap& parameters); // "slideIndex"; -1 without one
