<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxPandoWideTableGalleryModel</name>
    <message>
        <source>Insert Table</source>
        <translation>插入表格</translation>
    </message>
    <message>
        <source> %1 * %2 Table</source>
        <translation> %1 × %2 表格</translation>
    </message>
</context>
<context>
    <name>kxPandoOnlineGalleryTableJsApi</name>
    <message>
        <source>Preview</source>
        <translation>预览</translation>
    </message>
</context>
</TS>
