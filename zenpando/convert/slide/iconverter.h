// A converter finds out what one slide says. There are four; the server's parameters choose.
#pragma once

#include "zenpando/convert/slide/content_tree.h"
#include "zenpando/convert/slide/convertparams.h"

#include <QObject>

namespace slide_convert
{

class IConverter : public QObject
{
    Q_OBJECT

public:
    // Throws before anything is started; then `identifyFinished` doesn't come.
    virtual void start(const ConvertParams& params) = 0;
    // After `identifyFinished(true)`. May throw.
    virtual RootPtr buildTree(const ShapeGuids& guids) = 0;

signals:
    void identifyFinished(bool isUsable); // once for each start, possibly inside it
};

enum class ModelType {
    Language = 0, // finds years, companies, telephone numbers and mail addresses
    Small = 1,
    SmallAndLanguage = 2, // the language model only for title and end pages
    Layout = 3            // goes by the slide's layout, else by its picture
};

// Read once: a change of the parameters takes effect at the next start of the application.
ModelType getSlideConvertModelType();
bool recognizeTypeSetting(); // is the layout recognition forced?

std::unique_ptr<IConverter> createConverter(ModelType type);

} // namespace slide_convert
