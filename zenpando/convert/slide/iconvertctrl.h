// Turns one slide of the open presentation into what the services need to redesign it: the tree of its content, and a
// small copy that is uploaded. What comes back gets the user's own pictures and films again.
//
// Usually both halves are begun together; they end in either order. Whichever ends last, the tree then has the address
// of the file. Each signal comes once for each call, with all errors until then; to a second call before the first has
// ended, the answer is that of the second. A listener may begin anew, or delete the control.
#pragma once

#include "zenpando/convert/slide/content_tree.h"
#include "zenpando/convert/slide/convertparams.h"

#include <QObject>

namespace slide_convert
{

class IDecompress
{
public:
    virtual ~IDecompress() = default;
    // Gives the slide, its layout and its master the originals of what was made small, and takes the marks away. The
    // slide stands in a file that a service has sent, or was already inserted. False when nothing was ever copied.
    virtual bool decompress(_Slide& target) = 0;
};

class IConvertCtrl : public QObject
{
    Q_OBJECT

public:
    // The signal can come inside the call. Answers the errors until then.
    virtual ErrorCode recognizer(const ConvertParams& params) = 0;
    // Begins when the application is idle, never while the user drags something. Standard layouts: those of the deck's
    // design that new slides of a service are built on stay in the copy.
    virtual void upload(const ConvertParams& params, bool keepsStandardLayouts) = 0;

    virtual IDecompress* decompressor() = 0;
    virtual RootPtr dataRoot() const = 0; // never null

signals:
    void uploadFinish(slide_convert::ErrorCode code);
    void recognizerFinish(slide_convert::ErrorCode code);
};

} // namespace slide_convert
