<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Only for source texts that are no words for people. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxFullTextUploadFileWidget</name>
    <message>
        <source>please edit the content of the document initially and then come to beautify it</source>
        <translation>Write your slides first, then have them beautified.</translation>
    </message>
    <message>
        <source>smart font support custom fonts</source>
        <translation>Under Fonts you can also choose fonts of your own.</translation>
    </message>
    <message>
        <source>preview beautify, click on a single page to see more beautification options for that page</source>
        <translation>Click a slide in the preview to see more designs for it.</translation>
    </message>
    <message>
        <source>click in the upper right corner of a resource to bookmark in smart skin</source>
        <translation>Bookmark a skin with the star in its upper right corner.</translation>
    </message>
    <message>
        <source>classification can help you filter scenarios in smart skin</source>
        <translation>The row above the skins shows those for your purpose.</translation>
    </message>
    <message>
        <source>preview skin, you can insert a template page in the template details</source>
        <translation>Under Pages, a skin offers slides to add to yours.</translation>
    </message>
    <message>
        <source>if you are not satisfied with some pages, you can click the page to view more plans</source>
        <translation>Not happy with a slide? Click it to see other plans.</translation>
    </message>
    <message>
        <source>click the entrance in the lower left corner of the interface to give us feedback</source>
        <translation>Tell us what you think, at the bottom left.</translation>
    </message>
    <message>
        <source>network error</source>
        <translation>Your presentation couldn't be sent. Check your connection, then try again.</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>Try again</translation>
    </message>
</context>
<context>
    <name>KxUserFeedBackDialog</name>
    <message>
        <source>beautify finished</source>
        <translation>All done</translation>
    </message>
    <message>
        <source>small survey</source>
        <translation>A short question</translation>
    </message>
    <message>
        <source>are you satisfied with fulltext beautify</source>
        <translation>How do you like your new slides?</translation>
    </message>
    <message>
        <source>are you satisfied with fulltext beautify just now</source>
        <translation>How did you like the suggestions just now?</translation>
    </message>
    <message>
        <source>dissatisfaction</source>
        <translation>Not at all</translation>
    </message>
    <message>
        <source>satisfaction</source>
        <translation>Very much</translation>
    </message>
    <message>
        <source>feedback</source>
        <translation>Tell us more</translation>
    </message>
    <message>
        <source>ok</source>
        <translation>Send</translation>
    </message>
    <message>
        <source>thank you feedback</source>
        <translation>Thank you!</translation>
    </message>
    <message>
        <source>click here to write</source>
        <translation>What could be better?</translation>
    </message>
    <message>
        <source>phone</source>
        <translation>How to reach you, if you like</translation>
    </message>
    <message>
        <source>upload documents and log files to improve product functions and provide you with better services</source>
        <translation>Send my presentation along, so that the results get better.</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>full beautify</source>
        <comment>ZenPando_FullBeautify</comment>
        <translation>Beautify document</translation>
    </message>
</context>
</TS>
