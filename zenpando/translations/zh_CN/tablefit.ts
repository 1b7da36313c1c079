<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KTableAdjustTip</name>
    <message>
        <source>It is adjusting table for you</source>
        <translation>正在为您调整表格</translation>
    </message>
    <message>
        <source>Cancle</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>KxPandoTableAutoAdjustCommandContainer</name>
    <message>
        <source>Undo</source>
        <translation>撤销</translation>
    </message>
    <message>
        <source>Undo the current collation results.</source>
        <translation>撤销当前整理结果</translation>
    </message>
    <message>
        <source>Table size adjustment options</source>
        <translation>表格大小调整选项</translation>
    </message>
    <message>
        <source>Click to organize the table,Intelligently organize format and font size.</source>
        <translation>点击整理表格，智能调整格式和字号</translation>
    </message>
</context>
<context>
    <name>kxPandoTableAutoAdjustPopupWidget</name>
    <message>
        <source>Click here to organize the table smartly.</source>
        <translation>点击此处智能整理表格</translation>
    </message>
    <message>
        <source>Intelligently adjust the table row and format.</source>
        <translation>智能调整表格行列和格式</translation>
    </message>
</context>
</TS>
