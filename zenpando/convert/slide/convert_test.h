// A conversion as its callers meet it.
#pragma once

#include "zenpando/beautify/recognition/talks_test.h"
#include "zenpando/convert/slide/sequentialconvertctrl.h"

constexpr int Long = 60000;

namespace slide_convert
{

// Owns a control and notes each code that its two signals bring, so a test can check the errors as
// well as how often a signal came.
struct Conversion {
    explicit Conversion(ModelType type = ModelType::Small)
        : control(createSequentialConvertCtrl(type))
    {
        // Both slots hold this, so a Conversion has to stay where it was built; after a move they
        // would still write to the old object.
        QObject::connect(control.get(), &IConvertCtrl::recognizerFinish,
                         [this](ErrorCode code) { recognized.push_back(code); });
        QObject::connect(control.get(), &IConvertCtrl::uploadFinish,
                         [this](ErrorCode code) { uploaded.push_back(code); });
    }
    void start(_Presentation& presentation, int slide, bool keepsStandardLayouts = true)
    {
        const ConvertParams params{.presentation = &presentation, .slideIndex = slide};
        control->recognizer(params);
        control->upload(params, keepsStandardLayouts);
    }
    bool hasEnded()
    {
        // Running the event loop a little longer lets a surplus second signal arrive, which the
        // size checks then turn into false.
        const bool has = waitUntil([&] { return !recognized.empty() && !uploaded.empty(); }, Long);
        runEvents(20);
        return has && recognized.size() == 1 && uploaded.size() == 1;
    }
    QByteArray file() const { return fetchFromStandIn(attachmentUrl(control->dataRoot())); }

    std::unique_ptr<SequentialConvertCtrl> control;
    std::vector<ErrorCode> recognized;
    std::vector<ErrorCode> uploaded;
};

using Codes = std::vector<ErrorCode>;

} // namespace slide_convert
