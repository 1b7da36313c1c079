<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxBeautifyFullCommonDialog</name>
    <message>
        <source>Complete Beautify</source>
        <translation>Finish</translation>
    </message>
    <message>
        <source>SaveAs</source>
        <translation>Save As</translation>
    </message>
    <message>
        <source>Abort</source>
        <translation>Quit</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Beautify Document</translation>
    </message>
    <message>
        <source>There is no space left, please retry after cleaning the disk</source>
        <translation>There is too little room on the disk. Make some, then try again.</translation>
    </message>
    <message>
        <source>Knowned</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Apply beautification?</source>
        <translation>Keep the new look?</translation>
    </message>
    <message>
        <source>The beautification has not been completed, apply?</source>
        <translation>Your document is still as it was. Apply the new look before you leave?</translation>
    </message>
    <message>
        <source>Current document is readonly, please click 'SaveAs'</source>
        <translation>This document is read-only. Use Save As.</translation>
    </message>
</context>
<context>
    <name>KxBeautifyFullCommonWebWidget</name>
    <message>
        <source>Network Error</source>
        <translation>The page could not be loaded.</translation>
    </message>
    <message>
        <source>Retry</source>
        <translation>Try Again</translation>
    </message>
    <message>
        <source>please click [abort], to perform other operation</source>
        <translation>Quit this window first to go on with your document.</translation>
    </message>
</context>
<context>
    <name>KFullTextBeautifyCommandList</name>
    <message>
        <source>Skin change, the full text style unity.</source>
        <translation>Gives the whole document one look</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>full beautify</source>
        <comment>ZenPando_FullBeautify</comment>
        <translation>Beautify Document</translation>
    </message>
</context>
</TS>
