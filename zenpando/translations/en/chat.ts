<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>QObject</name>
    <message>
        <source>Changing color (%1/%2 pages)</source>
        <translation>New colors: slide %1 of %2</translation>
    </message>
    <message>
        <source>Changing font(%1/%2pages)</source>
        <translation>New fonts: slide %1 of %2</translation>
    </message>
    <message>
        <source>little fresh</source>
        <translation>fresh</translation>
    </message>
    <message>
        <source>Network exception</source>
        <translation>No connection to the service</translation>
    </message>
</context>
<context>
    <name>KxAiSlideBeautifyController</name>
    <message>
        <source>Sorry, we havent found a suitable beautification plan yet.</source>
        <translation>There is no design that suits this slide</translation>
    </message>
</context>
</TS>
