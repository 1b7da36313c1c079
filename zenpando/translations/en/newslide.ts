<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Texts whose source is no sentence. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxNewSlideApplyCtrl</name>
    <message>
        <source>new single slide</source>
        <translation>Inserting slides</translation>
    </message>
    <message>
        <source>insert fail %1 page</source>
        <translation>Slides that could not be inserted: %1</translation>
    </message>
</context>
</TS>
