<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>QObject</name>
    <message>
        <source>red</source>
        <translation>红色</translation>
    </message>
    <message>
        <source>orange</source>
        <translation>橙色</translation>
    </message>
    <message>
        <source>yellow</source>
        <translation>黄色</translation>
    </message>
    <message>
        <source>green</source>
        <translation>绿色</translation>
    </message>
    <message>
        <source>blue</source>
        <translation>蓝色</translation>
    </message>
    <message>
        <source>purple</source>
        <translation>紫色</translation>
    </message>
    <message>
        <source>white</source>
        <translation>白色</translation>
    </message>
    <message>
        <source>black</source>
        <translation>黑色</translation>
    </message>
    <message>
        <source>simple</source>
        <translation>简约</translation>
    </message>
    <message>
        <source>business</source>
        <translation>商务</translation>
    </message>
    <message>
        <source>cartoon</source>
        <translation>卡通</translation>
    </message>
    <message>
        <source>chinese style</source>
        <translation>中国风</translation>
    </message>
    <message>
        <source>gradient style</source>
        <translation>渐变风</translation>
    </message>
    <message>
        <source>tech style</source>
        <translation>科技风</translation>
    </message>
    <message>
        <source>literary and artistic freshness</source>
        <translation>文艺清新</translation>
    </message>
    <message>
        <source>little fresh</source>
        <translation>小清新</translation>
    </message>
    <message>
        <source>Changing color (%1/%2 pages)</source>
        <translation>正在更换颜色（%1/%2 页）</translation>
    </message>
    <message>
        <source>Changing font(%1/%2pages)</source>
        <translation>正在更换字体（%1/%2 页）</translation>
    </message>
    <message>
        <source>Network exception</source>
        <translation>网络异常</translation>
    </message>
    <message>
        <source>Replacement failed</source>
        <translation>替换失败</translation>
    </message>
</context>
<context>
    <name>KxAiSlideBeautifyController</name>
    <message>
        <source>Network Error</source>
        <translation>网络异常</translation>
    </message>
    <message>
        <source>Sorry, we havent found a suitable beautification plan yet.</source>
        <translation>暂时没有找到合适的美化方案</translation>
    </message>
</context>
<context>
    <name>KxAiSlideBeautifyApplyItem</name>
    <message>
        <source>Smart beautify</source>
        <translation>智能美化</translation>
    </message>
</context>
</TS>
