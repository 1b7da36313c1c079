// Sets the diagram of a file on the slide that it was asked for, in one step. Derived classes decide where it stands
// and what gives way to it. One result replaces the other as long as the user has done nothing else.
#pragma once

#include "zenpando/diagram/apply/aitexttosmartartdata.h"

#include "host/base/openwork.h"
#include "host/net/downloadfailinfo.h"

#include <QCache>
#include <QObject>

#include <optional>

class ZENTextToSmartArtDataService : public QObject
{
    Q_OBJECT

public:
    using Data = std::shared_ptr<ai_text_to_smartart::AITextToSmartArtData>;

    explicit ZENTextToSmartArtDataService(Data data = {}, QObject* parent = nullptr);
    ~ZENTextToSmartArtDataService() override;

    void setData(const Data& data) { m_data = data; }
    bool keepSourceFormat() const { return m_keepSourceFormat; }
    void setKeepSourceFormat(bool keep) { m_keepSourceFormat = keep; } // else it takes the slide's colours and fonts
    void setResourceInfo(int fileType, const QString& id);             // of what is reported as used

    // Fetches the file. `applyFinish` tells the end, unless another address is asked for meanwhile. False without data.
    bool apply(const QString& url);
    bool apply(const QByteArray& file); // at once; `applyFinish` comes inside the call
    void cancelDownload();              // nothing comes of the address that was asked for

signals:
    void applyFinish(bool ok);
    void downloadFailedWithMessage(const QString& errorMsg, const QString& description, int httpStatusCode, int);

protected:
    struct Arrival {
        _Slide& slide;
        ShapeRange sources; // what the user had selected
        ShapeRange diagram; // on the slide already, above everything
    };
    virtual bool needsSources() const { return true; }
    virtual HRESULT settle(Arrival& arrival); // inside the step

    // Places it where the texts stood, which go. Texts that it holds nothing of stay; E_FAIL for one that it holds in
    // part only.
    static HRESULT replaceTexts(Arrival& arrival);

private:
    HRESULT applyMemData(const QByteArray& file);
    HRESULT replaceSources(const QByteArray& file);
    HRESULT bringDiagram(_Slide& slide, const ShapeRange& sources, const QByteArray& file);
    void onDownloadFailed(const ovpomraresnetwork::DownloadFailInfo& reason);
    void reportResourceApplied() const;

    Data m_data;
    QCache<QString, QByteArray> m_files; // by their addresses
    QString m_download;
    std::optional<OpenWork> m_work;
    QString m_resourceId;
    int m_resourceKind = -1;
    bool m_keepSourceFormat = false;
};

QString downloadFailInfoToString(const ovpomraresnetwork::DownloadFailInfo& reason); // sizes in place of contents
