<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Texts whose source is no sentence. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxBeautifySinglePaneTopWidgetCommand</name>
    <message>
        <source>feedback question</source>
        <translation>Give feedback</translation>
    </message>
</context>
<context>
    <name>KxBeautifySingleApplyCtrl</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>Beautifying your slides…</translation>
    </message>
</context>
</TS>
