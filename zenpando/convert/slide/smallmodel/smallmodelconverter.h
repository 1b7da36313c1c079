// Has the recognition service read the slide, and describes it by its units.
#pragma once

#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/slides/slidereference.h"

#include <QPointer>

class KxRecognizeRunner;

namespace slide_convert
{

class SmallModelConverter : public IConverter
{
    Q_OBJECT

public:
    SmallModelConverter();
    ~SmallModelConverter() override;

    void start(const ConvertParams& params) override;
    RootPtr buildTree(const ShapeGuids& guids) override;

    QString pageKind() const; // "title", "contents", "sectionTitle", "text", "endPage"; empty before the answer

private:
    void onIdentifyFetch(const QJsonObject& reply);

    SlideReference m_slide;
    KxRecognizeRunner* m_runner = nullptr;
    std::shared_ptr<SlideRecContext> m_readings; // null before a usable answer
};

} // namespace slide_convert
