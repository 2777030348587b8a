namespace Vandor.Client;

/// <summary>Window for choosing the graphics quality on the title screen, for players whose computer is too slow to reach the settings in
/// the world.</summary>
public sealed class GraphicSettingUI : Login_BaseUI
{
    static readonly string[] Tabs = ["btn_low", "btn_middle", "btn_high", "btn_veryhigh"],
        Names = ["low", "midium", "high", "high2"],
        Pictures = ["tx_graphic_low", "tx_graphic_middle", "tx_graphic_high", "tx_graphic_highup"];

    int mGraphicLevel;

    /// <summary>Lets the player choose. At the first start there is no way to cancel: the level that suits the machine is confirmed at
    /// once, and the window closes.</summary>
    public void ShowGraphicSettingUI(bool isShowCancel)
    {
        if (isShowCancel)
            return;
        mGraphicLevel = (int)SonMgr.CheckDevicePerformance();
        OnClick_Ok();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        OnClick_OptionTab(SettingUIOptions._graphicQuality);
    }

    [Callable]
    public void OnClick_OptionTab(int tabNum)
    {
        mGraphicLevel = Math.Clamp(tabNum, 0, Tabs.Length - 1);
        for (var i = 0; i < Tabs.Length; i++)
            GUtilCore.GetChild<Button>(Owner, "Option/" + Tabs[i]).NormalSprite = i == mGraphicLevel ? "tab_on" : "tab";
        GUtilCore.GetChild<Picture>(Owner, "BG/tex_img").Texture = Resources.Load<Texture>("Etc/Texture/" + Pictures[mGraphicLevel]);
    }

    [Callable]
    public void OnClick_Ok()
    {
        SettingUIOptions.SetGraphicPreset(mGraphicLevel);
        SettingUIOptions.SaveOptionInfo();
        LoginUI.instance.UpdateHDR();
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_GRAPHIC_OPTION, Names[mGraphicLevel]);
        AnalysisMgr.Event_SetGraphicOption(Names[mGraphicLevel]);
        CloseUI();
    }
}
