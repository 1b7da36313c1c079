<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxPandoSmartSummarizeCommand</name>
    <message>
        <source>Unable to analyze this data</source>
        <translation>There is too little in it to summarize</translation>
    </message>
    <message>
        <source>Queue is busy</source>
        <translation>Many are asking just now. Please try again later</translation>
    </message>
    <message>
        <source>Server is busy</source>
        <translation>The service is busy. Please try again later</translation>
    </message>
    <message>
        <source>AI analyse failed</source>
        <translation>The figures can’t be read just now</translation>
    </message>
    <message>
        <source>Acquiring resource failed</source>
        <translation>No connection to the service</translation>
    </message>
    <message>
        <source>Generating slide failed</source>
        <translation>The slide can’t be made</translation>
    </message>
    <message>
        <source>Slide generate success, please check the result</source>
        <translation>This slide says what the figures show</translation>
    </message>
    <message>
        <source>AI analysing</source>
        <translation>Reading the figures</translation>
    </message>
    <message>
        <source>Generating slide</source>
        <translation>Making the slide</translation>
    </message>
</context>
</TS>
