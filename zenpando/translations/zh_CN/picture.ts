<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>kpomrapicture_translate</name>
    <message>
        <source>adjust position</source>
        <comment>KPomra_AdjustPosition</comment>
        <translation>调整位置</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>Adjust the collage: swap its pictures and move the borders between them</source>
        <translation>调整拼图：交换图片，移动图片之间的边界</translation>
    </message>
</context>
<context>
    <name>KxPlacingPicturesScreenShotToolbar</name>
    <message>
        <source>replay</source>
        <translation>查看演示</translation>
    </message>
    <message>
        <source>cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>ensure adjust</source>
        <translation>完成调整</translation>
    </message>
</context>
<context>
    <name>KxPlacingPicturesTeachingToolbar</name>
    <message>
        <source>drag pictures to adjust the order</source>
        <translation>拖动图片可调整顺序</translation>
    </message>
    <message>
        <source>drag the image border to fine-tune the layout</source>
        <translation>拖动图片边界可微调布局</translation>
    </message>
    <message>
        <source>I know the</source>
        <translation>知道了</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Adjust Collage</source>
        <translation>调整拼图</translation>
    </message>
</context>
</TS>
