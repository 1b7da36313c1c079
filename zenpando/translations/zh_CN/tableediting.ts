<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>one key table beautify</source>
        <comment>ZenBeautify_OneKeyTableBeautify</comment>
        <translation>整理表格</translation>
    </message>
    <message>
        <source>change table skin</source>
        <comment>ZenBeautify_ChangeTableSkin</comment>
        <translation>更改表格样式</translation>
    </message>
    <message>
        <source>set table emphasis</source>
        <comment>ZenBeautify_TableEmphaszie</comment>
        <translation>突出显示表格内容</translation>
    </message>
    <message>
        <source>clear table emphasis</source>
        <comment>ZenBeautify_TableEmphaszieClear</comment>
        <translation>清除突出显示</translation>
    </message>
    <message>
        <source>sysc_table_emphaszie_text</source>
        <comment>ZenBeautify_SyncTableEmphaszieText</comment>
        <translation>键入</translation>
    </message>
    <message>
        <source>Skins, colors and highlighted rows for this table</source>
        <translation>此表格的样式、颜色和突出显示行</translation>
    </message>
    <message>
        <source>Fit columns, rows and letters of this table</source>
        <translation>调整此表格的列、行和文字</translation>
    </message>
    <message>
        <source>Let a column of this table stand out</source>
        <translation>突出显示此表格的一列</translation>
    </message>
    <message>
        <source>There is no text in this table yet</source>
        <translation>此表格还没有文字</translation>
    </message>
    <message>
        <source>This table is tidy already</source>
        <translation>此表格已经很整齐</translation>
    </message>
    <message>
        <source>Outlined Column</source>
        <translation>轮廓列</translation>
    </message>
    <message>
        <source>Filled Column</source>
        <translation>填充列</translation>
    </message>
    <message>
        <source>Raised Column</source>
        <translation>凸起列</translation>
    </message>
    <message>
        <source>No Emphasis</source>
        <translation>不突出显示</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Emphasise Column</source>
        <translation>突出显示列</translation>
    </message>
    <message>
        <source>Tidy</source>
        <translation>一键整理</translation>
    </message>
    <message>
        <source>Table Design</source>
        <translation>表格设计</translation>
    </message>
</context>
</TS>
