namespace Vandor.Client;

// Banners that show the result of a dungeon, a fight or a dispatch mission.
public sealed partial class CutSceneUIMgr
{
    static readonly Vector3 DispatchPlace = new(0, -120, 0);

    SceneObject mGoDungeonEffect,
        mGoDispatchResultEffect;
    Action mCallBack;

    public void DungeonResult_Effect(eZoneUIType type, bool isSuccess)
    {
        var isFight = type is eZoneUIType.Arena or eZoneUIType.BattleField or eZoneUIType.Duel or eZoneUIType.GuildWar;
        var isGuild = ConstUtil.IsGuildWarZone();
        mGoDungeonEffect = ShowBanner(
            !isFight ? "dungeon"
                : isGuild ? "Guild"
                : "PVP",
            isSuccess,
            isFight ? ("UI_CommonText_Win", "UI_CommonText_Lose") : ("UI_CommonText_Success", "UI_CommonText_Failure"),
            "PopupDungeonResult",
            default
        );
        // The banner of a guild war stays until the player closes the result.
        if (mGoDungeonEffect != null && !isGuild)
            Delay(DungeonResult_EffectStop, mGoDungeonEffect.Get<ResultBanner>().Length);
    }

    /// <summary>Moves the banner into the window that shows the result's details.</summary>
    public void DungeonResult_EffectTo(SceneObject page, Vector3 place, float scale)
    {
        if (mGoDungeonEffect == null)
            return;
        GUtilCore.SetParent(mGoDungeonEffect.Transform, page.Transform);
        (mGoDungeonEffect.Transform.LocalPosition, mGoDungeonEffect.Transform.LocalScale) = (place, new(scale));
        mGoDungeonEffect.Get<Panel>().Depth = page.Get<Panel>().Depth + 1;
    }

    public void DungeonResult_EffectStop()
    {
        Cancel(DungeonResult_EffectStop);
        GUtilCore.SafeDestroy(mGoDungeonEffect);
        mGoDungeonEffect = null;
    }

    /// <summary>Shows the result of a dispatch mission. The callback is called at the end, even if no banner can be shown.</summary>
    public void DispatchResultEffect_Start(bool isSuccess, Action endCallback)
    {
        mCallBack = endCallback;
        mGoDispatchResultEffect = ShowBanner(
            "Guild",
            isSuccess,
            ("UI_CommonText_Success", "UI_CommonText_Failure"),
            "PopupDispatchResult",
            DispatchPlace
        );
        if (mGoDispatchResultEffect == null)
            DispatchResultEffect_Stop();
        else
            Delay(DispatchResultEffect_Stop, mGoDispatchResultEffect.Get<ResultBanner>().Length);
    }

    public void DispatchResultEffect_Stop()
    {
        GUtilCore.SafeDestroy(mGoDispatchResultEffect);
        mGoDispatchResultEffect = null;
        var then = mCallBack;
        mCallBack = null;
        then?.Invoke();
    }

    public void DispatchResultEffect_FastStop()
    {
        Cancel(DispatchResultEffect_Stop);
        DispatchResultEffect_Stop();
    }

    static SceneObject ShowBanner(string kind, bool isSuccess, (string Good, string Bad) words, string popup, Vector3 place)
    {
        var parent = PopupUIWnd.TryGetPopupUI<BasePopup>(popup);
        if (parent == null)
            return null;
        var banner = GUtil.LoadUIEffect($"{kind}_{(isSuccess ? "Success" : "Failure")}_vfx", parent.Owner, place);
        if (banner == null)
            return null;
        banner.Get<Panel>().Depth = parent.Get<Panel>().Depth + 1;
        banner.Transform.LocalScale = Vector3.One;
        banner.GetOrAdd<UIParticleRenderqueue>();
        GUtil.SetUILabelText(banner, "DungeonWing/WingFly/UI/Label", GetLanguageText(isSuccess ? words.Good : words.Bad));
        return banner;
    }
}

/// <summary>Component with the seconds for which a banner is shown.</summary>
public sealed class ResultBanner : Component
{
    public float Length = 3;
}
