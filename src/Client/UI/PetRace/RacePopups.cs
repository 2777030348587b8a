/*
 * Shows three popups around a pet race: the countdown, a short notice and the result. Each is
 * entered through a static method that fetches the popup from Self and does nothing if there is
 * none. The countdown and the notice close themselves after a time, while the result is closed by
 * its confirm method, or by ShowResult after a race without a bet.
 */
namespace Vandor.Client;

/// <summary>Popup with the countdown before a pet race.</summary>
public sealed class PopupRaceStart : ZonePopup<PopupRaceStart>
{
    readonly List<SceneObject> mEffectList = [];
    /// <summary>
    /// Not null while a countdown runs, which makes ShowCountdown3 ignore a second call.
    /// </summary>
    Routine _running;

    public override bool MayBeClosed => false;

    public static void ShowCountdown3()
    {
        if (!Self.Is(out var popup) || popup._running != null)
            return;
        popup.Show();
        popup._running = popup.StartRoutine(popup.CountDown3());
    }

    /// <summary>
    /// Takes about four seconds, one for each effect. An effect that fails to load is skipped but
    /// its second still passes, and the loaded ones stay until OnDisabled destroys them.
    /// </summary>
    IEnumerator CountDown3()
    {
        var start = SettingUIOptions.GetLanguageCode() == "ko" ? "UI_PVP_CountBS" : "UI_PVP_CountBS_en";
        foreach (var effect in (string[])["UI_PVP_CountB3", "UI_PVP_CountB2", "UI_PVP_CountB1", start])
        {
            SoundMgr.instance.PlaySoundEffect("UI_CountDown");
            if (GUtil.LoadUIEffect(effect, Owner, Vector3.Zero).Is(out var shown))
            {
                shown.Transform.LocalScale = Vector3.One;
                mEffectList.Add(shown);
            }
            yield return Wait.Seconds(1);
        }
        PopupUIMgr.instance.AbsoluteClosePopup(Owner);
    }

    protected override void OnDisabled()
    {
        if (_running != null)
            StopRoutine(_running);
        _running = null;
        foreach (var effect in mEffectList)
            Objects.Destroy(effect);
        mEffectList.Clear();
    }
}

/// <summary>Popup with a short message in the middle of the screen.</summary>
public sealed class PopupPetRaceNotice : ZonePopup<PopupPetRaceNotice>
{
    /// <summary>
    /// ShowTime includes the fade: 0.2 seconds of fading in, then about 0.8 at full strength.
    /// </summary>
    const float FadeTime = 0.2f,
        ShowTime = 1;

    public Widget alpha_widget;
    public Label txt_notice;

    float mCurTime;

    public static void ShowNotice(string txtVal)
    {
        if (!Self.Is(out var popup))
            return;
        // Also serves a notice that is still up: the new text replaces the old one, and fade and
        // time begin again.
        popup.Show();
        (popup.txt_notice.Text, popup.mCurTime, popup.alpha_widget.Alpha) = (txtVal, 0, 0);
    }

    protected override void OnUpdate()
    {
        mCurTime += Clock.Delta;
        alpha_widget.Alpha = Math.Clamp(mCurTime / FadeTime, 0, 1);
        if (mCurTime > ShowTime)
            CloseSelf();
    }
}

/// <summary>Popup with the result of a pet race. The runner that the hero bet on is marked.</summary>
public sealed class PopupPetRaceRank : ZonePopup<PopupPetRaceRank>
{
    public SceneObject ranks;

    /// <summary>A copy, because the next race clears the result while the player may still be reading it.</summary>
    List<(int EntityId, bool IsMine)> _order = [];

    /// <summary>Shows the result only if the hero had placed a bet.</summary>
    public static void ShowResult(List<(int EntityId, bool IsMine)> order)
    {
        if (!Self.Is(out var popup))
            return;
        if (!order.Exists(static runner => runner.IsMine))
        {
            popup.CloseSelf();
            return;
        }
        // The list is stored as passed, so a caller that goes on changing its own list must pass a
        // copy.
        popup._order = order;
        popup.Show();
        popup.PopupRefresh();
    }

    public override void PopupRefresh()
    {
        // Child i shows entry i of _order. With five slots and three runners the last two slots
        // are hidden, as is a slot whose runner has no participant data.
        for (var i = 0; i < ranks.Transform.ChildCount; i++)
        {
            var slot = ranks.Transform.GetChild(i).Owner;
            var pet = i < _order.Count ? ConstPetRace.GetParticipationDataByEntityId(_order[i].EntityId) : null;
            slot.SetActive(pet is not null);
            if (pet is null)
                continue;
            GUtilCore.SetActive(slot, "spr_choice", _order[i].IsMine);
            GUtil.SetUILabelText(slot, "lbl_pet", GetLanguageText(pet.Name));
            GUtil.SetUISpriteAtlasSpr(slot, "spr_pet", pet.IconAtlas, pet.IconSprite);
        }
    }

    [Callable]
    public void OnClickConfirm()
    {
        if (PetRaceMgr.IsCreated())
            PetRaceMgr.instance.ChangeStateToBetting();
        CloseSelf();
    }
}
