<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KTableAdjustTip</name>
    <message>
        <source>It is adjusting table for you</source>
        <translation>Fitting the table</translation>
    </message>
    <message>
        <source>Cancle</source>
        <translation>Cancel</translation>
    </message>
</context>
<context>
    <name>KxPandoTableAutoAdjustCommandContainer</name>
    <message>
        <source>Undo</source>
        <translation>Undo</translation>
    </message>
    <message>
        <source>Undo the current collation results.</source>
        <translation>Gives the table back the size that its text needs.</translation>
    </message>
    <message>
        <source>Table size adjustment options</source>
        <translation>Fit to this size</translation>
    </message>
    <message>
        <source>Click to organize the table,Intelligently organize format and font size.</source>
        <translation>Letters, margins and columns change so that the table fits into the frame.</translation>
    </message>
</context>
<context>
    <name>kxPandoTableAutoAdjustPopupWidget</name>
    <message>
        <source>Click here to organize the table smartly.</source>
        <translation>The table is larger than its frame</translation>
    </message>
    <message>
        <source>Intelligently adjust the table row and format.</source>
        <translation>Click here to fit its text, rows and columns into it.</translation>
    </message>
</context>
</TS>
