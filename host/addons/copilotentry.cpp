/*
 * Answers whether the user has agreed to the assistant, and asks where that is wanted. The two
 * queries only report, by way of answerLater(); showProtocolWidget() puts the question in any
 * case, and checkAIAccess() only when no agreement is found. All of them go through a timer of
 * zero length, so the caller has the return value before its slot runs. The agreement lies in the
 * settings and is shared by all instances.
 */
#include "host/addons/copilotentry.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/language.h"
#include "host/runtime/settings.h"
#include "host/shell/kxapplication.h"

#include <QPointer>
#include <QTimer>
#include <QUuid>
#include <QWidget>

namespace
{

const QString agreed = QStringLiteral("Copilot/agreed");

// Nobody is asked unless the configuration wants it.
bool hasAgreed()
{
    return !ovrt::ovcmc::boolValue("Copilot", "askAgreement") || KSettings().value(agreed).toBool();
}

bool askForAgreement(QWidget* parent)
{
    constexpr int question = 0x34, yes = 6;
    const QString text =
        ovrt::kCachedTr("pando_pandouil", "The assistant reads the words of your slides to answer. They go to its "
                                          "service and are not kept there. Do you agree?");
    const bool accepts = kxApp->messageBox(text, question, parent) == yes;
    // Only a yes is stored. After a no, the next check asks again.
    if (accepts)
        KSettings().setValue(agreed, true);
    return accepts;
}

QString newTag()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

} // namespace

QString CopilotEntry::queryIsAcceptedProtocol(const QString&, QObject* receiver, const QString& slot)
{
    return answerLater(receiver, slot);
}

QString CopilotEntry::queryUserCertification(QObject* receiver, const QString& slot)
{
    return answerLater(receiver, slot);
}

QString CopilotEntry::answerLater(QObject* receiver, const QString& slot)
{
    const QString tag = newTag();
    // The receiver is also the timer's context: if it is destroyed first, the function doesn't
    // run. The agreement is read when the timer fires, not when the query was made.
    QTimer::singleShot(0, receiver, [receiver, slot, tag] {
        QMetaObject::invokeMethod(receiver, slot.toLatin1(), Q_ARG(QString, tag), Q_ARG(bool, true),
                                  Q_ARG(bool, hasAgreed()));
    });
    return tag;
}

QString CopilotEntry::showProtocolWidget(QWidget* parent, const QString&, QObject* receiver, const QString& slot)
{
    // The parent can go before the timer fires, and the receiver while the question is open, hence
    // the guarded pointers and the test after the answer.
    QTimer::singleShot(0, receiver, [receiver = QPointer<QObject>(receiver), slot, parent = QPointer<QWidget>(parent)] {
        const bool accepts = askForAgreement(parent);
        if (receiver)
            QMetaObject::invokeMethod(receiver, slot.toLatin1(), Q_ARG(bool, accepts));
    });
    return newTag();
}

bool CopilotEntry::checkAIAccess(const QVariantMap&, QObject* receiver, const QString& slot)
{
    constexpr int none = 0, agreementUnsigned = 2103;
    if (!receiver)
        return false;
    QTimer::singleShot(0, receiver, [receiver = QPointer<QObject>(receiver), slot] {
        // The question comes up only if hasAgreed() is false. A refusal reaches the slot as false
        // with a "reason_code" of 2103, an agreement as true with 0.
        const int reason = hasAgreed() || askForAgreement(nullptr) ? none : agreementUnsigned;
        if (receiver)
            QMetaObject::invokeMethod(receiver, slot.toLatin1(), Q_ARG(bool, reason == none),
                                      Q_ARG(QVariantMap, QVariantMap({{"reason_code", reason}})));
    });
    return true;
}

void CopilotEntry::getAiCopilotMap(QVariantMap& sources)
{
    // Replaces this product's entry and leaves those of others in the map.
    sources.insert("quarx-pando-pc", QVariantMap({{"quarx_pando_tosmartart", "pc_pomra_lumeo_ttsmartart"},
                                                  {"quarx_pando_form2ppt_new", "pc_pando_ai_form2ppt"}}));
}
