/*
 * Works out the title, markup and sender that a mail is shown with. Ranking and event mails bring
 * values only and get their words from text ids, a withdrawal notice takes its words from a
 * template, and other mails show what they carry. title and body choose by the same types, but
 * body looks at the attachment as well. Neither keeps state between calls.
 */
#include "Classes/game/scene/mail/MailTexts.h"

#include "Classes/common/widgets/Markup.h"
#include "Classes/game/lookbook/LookBookHelper.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "config/tables/Texts.h"
#include "mail/MailBase.h"

namespace {

// The words for a group photo that the partner has left; null for any other mail.
const MailTemplate* withdrawalOf(const MailBase& mail)
{
    const bool isNotice = mail.mailType == MailBase::Game && mail.subType == MailBase::Withdrawal;
    return isNotice ? MailTemplate::find("4") : nullptr;
}

// The third of the values in a withdrawal notice names them.
std::string reasonsIn(const std::string& content)
{
    // With "a;b;3,5" the third value is "3,5", so the codes 3 and 5 are looked up. Fewer than
    // three values give an empty text.
    const std::vector<std::string> values = StringUtils4Me::split(content, ';');
    if (values.size() < 3) return {};
    std::string reasons;
    for (const std::string& reason : StringUtils4Me::split(values[2], ',')) {
        const auto text = LookBookHelper::s_lookbookWithDrawResonTextIds.find(leadingInt(reason));
        // A code without a text is skipped, and the others are still listed.
        if (text == LookBookHelper::s_lookbookWithDrawResonTextIds.end()) continue;
        // Two reasons A and B become "A".<br/>"B". because the break comes before every reason but
        // the first.
        reasons += (reasons.empty() ? "\"" : "<br/>\"") + TextHelper::translateEntryById(text->second) + "\".";
    }
    return reasons;
}

// "3" is a place, "15%" the best part of all, "100%" only to have taken part.
std::string rankIn(const std::string& content, const char* tookPart)
{
    if (content == "100%") return TextHelper::translateEntryById(tookPart);
    // The result is put into markup, so the content is escaped. For "3" the suffix is that of the
    // number 3.
    return markup::escape(content) +
           (content.ends_with('%') ? "" : TextHelper::getNumberRankSuffix(leadingInt(content)));
}

} // namespace

std::string MailTexts::title(const MailBase& mail)
{
    if (mail.mailType == MailBase::LBRank) return TextHelper::fillIn("700086", {{"<num>", std::to_string(mail.id)}});
    if (mail.mailType == MailBase::LBEvent) return TextHelper::translateEntryById("700265");
    const MailTemplate* notice = withdrawalOf(mail);
    return notice ? notice->title : mail.title;
}

MailTexts::Body MailTexts::body(const MailBase& mail)
{
    if (mail.hasAttachment && mail.mailType == MailBase::LBRank)
        return {TextHelper::fillIn("700087",
                                   {{"<num>", std::to_string(mail.id)}, {"<rank>", rankIn(mail.content, "700088")}}),
                TextHelper::translateEntryById("500511")};
    if (mail.hasAttachment && mail.mailType == MailBase::LBEvent)
        return {TextHelper::fillIn(
                    "700266", {{"<event>", markup::escape(mail.title)}, {"<rank>", rankIn(mail.content, "700257")}}),
                TextHelper::translateEntryById("700267")};

    // With an attachment, even a mail of the withdrawal type shows its own content and sender.
    const MailTemplate* notice = mail.hasAttachment ? nullptr : withdrawalOf(mail);
    Body body = notice ? Body{notice->text, notice->name} : Body{mail.content, mail.sender};
    for (const char* lineBreak : {"<br>", "\n"}) TextHelper::replacePattern(body.markup, lineBreak, "<br/>");
    // The text is the template's by now, so the reasons have to be read from the mail's own
    // content.
    if (notice) TextHelper::replacePattern(body.markup, "<reson>", reasonsIn(mail.content));
    return body;
}
