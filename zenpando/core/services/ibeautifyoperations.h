// What document/ needs of the beautify operations, which stand further up. They hand themselves in when the
// module brings them; until then beautifyOperations() is null, and callers answer E_FAIL or a neutral value.
#pragma once

#include "host/base/result.h"

#include <QJsonObject>
#include <QStringList>
#include <QVariantMap>

class Shape;
class _Presentation;
class _Slide;

class IBeautifyOperations
{
public:
    virtual ~IBeautifyOperations() = default;

    virtual HRESULT getSlideDiagramInfo(_Slide& slide, const QString& unitKey, QVariantMap& info) = 0;
    virtual void buildSlideMatchInfo(_Slide& slide, QVariantList& infos) = 0; // appends
    virtual HRESULT getTextSlideBeautifyInfo(_Slide& slide, QVariantMap& info) = 0;
    virtual HRESULT getTextToSmartArtInfo(Shape& shape, const QJsonObject& recognition, QVariantMap& info) = 0;
    virtual HRESULT getTextShapeSmartArtInfo(Shape& shape, QVariantMap& info) = 0;
    virtual HRESULT buildCommonDataTree(Shape& shape, const QJsonObject& recognition, QJsonObject& tree) = 0;

    virtual HRESULT applyDiagramSchemeColorId(_Presentation& presentation, _Slide& slide, const QString& unitKey,
                                              const QString& schemeId, const QStringList& colors) = 0;
    virtual HRESULT recolorTimelineSlide(_Slide& slide, const QString& schemeId, const QStringList& colors) = 0;
};

IBeautifyOperations* beautifyOperations();
void setBeautifyOperations(IBeautifyOperations* operations); // null takes it back
