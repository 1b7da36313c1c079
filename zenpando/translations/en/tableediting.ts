<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>one key table beautify</source>
        <comment>ZenBeautify_OneKeyTableBeautify</comment>
        <translation>Tidy Table</translation>
    </message>
    <message>
        <source>change table skin</source>
        <comment>ZenBeautify_ChangeTableSkin</comment>
        <translation>Change Table Skin</translation>
    </message>
    <message>
        <source>set table emphasis</source>
        <comment>ZenBeautify_TableEmphaszie</comment>
        <translation>Emphasise in Table</translation>
    </message>
    <message>
        <source>clear table emphasis</source>
        <comment>ZenBeautify_TableEmphaszieClear</comment>
        <translation>Clear Emphasis</translation>
    </message>
    <message>
        <source>sysc_table_emphaszie_text</source>
        <comment>ZenBeautify_SyncTableEmphaszieText</comment>
        <translation>Typing</translation>
    </message>
</context>
</TS>
