/*
 * Holds the form that founds a party or changes its settings, and the popup that picks its
 * purpose. ShowUI copies the settings into fields, the input handlers change only those fields,
 * and OnConfirm builds a PARTY_OPTION from them and sends it. The popup gives its choice back
 * through a callback, which is OnSelectPurpose here. Settings can be sent once per interval.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Page with the form for founding a party or changing its settings.</summary>
public sealed class TabPartySetting : PartyTab
{
    const float fModifyInterval = 5;
    /// <summary>
    /// Highest power that can be demanded, itself included.
    /// </summary>
    const int MostPower = 999999;

    public Label txt_mode,
        txt_category,
        txt_purpose;
    public TextInput input_power;
    public SceneObject check_private,
        sizes;
    public Button btn_apply;

    bool bIsCreateMode,
        isPrivate;
    TData_PartyPurposeSet selectedPurpose;
    (int Purpose, PARTY_ACCESS_TYPE Access, int Power) _shown;
    /// <summary>
    /// Last accepted power. Zero means no demand, and OnConfirm then leaves the field of the option
    /// unset.
    /// </summary>
    int iPowerLimit;
    double fLastModifyTime = double.NegativeInfinity;

    /// <summary>Whether the form must be filled in again: the party's settings have changed, or the hero is no longer its leader. Other
    /// changes of the party keep the player's input.</summary>
    public bool IsOutdated =>
        ConstParty.JudgeMyPositionState() != ePartyPosition.PartyLeader || _shown != ValuesOf(ConstParty.GetPartyOption());

    /// <summary>
    /// The three settings the form edits, as a tuple that compares by value. A new member in the
    /// party therefore does not make the form outdated, while a changed purpose, access or power
    /// does.
    /// </summary>
    static (int, PARTY_ACCESS_TYPE, int) ValuesOf(PARTY_OPTION option) => (option.match_id, option.access_type, option.require_power);

    static List<TData_PartyPurposeSet> Categories => ConstParty.GetListPurposeCategoryEnable();

    /// <summary>
    /// Fills the form again in its last mode, which discards input that has not been sent.
    /// </summary>
    public override void ShowUI() => ShowUI(bIsCreateMode);

    public void ShowUI(bool bCreateMode)
    {
        bIsCreateMode = bCreateMode;
        // The lambda reads the field when the player goes back, so it follows the mode the form
        // has then.
        ParentUI.SetBackButtonMethod(() =>
            ParentUI.ShowPartyPopup(bIsCreateMode ? ePartyPopupOpenMode.PartyFind : ePartyPopupOpenMode.PartyInfo)
        );
        txt_mode.Text = bCreateMode ? GetLanguageText("UI_PartyMatch_Creat_Setting") : GetLanguageText("UI_PartyMatch_Creat_SetChange");
        var option = bCreateMode ? new PARTY_OPTION() : ConstParty.GetPartyOption();
        // Remembers what the form was filled with, for IsOutdated to compare with the party's
        // current settings.
        _shown = ValuesOf(option);
        // When founding, the purpose last viewed on the find page wins, then the earlier choice;
        // when changing, the party's own purpose. The first enabled category is the last resort.
        // If there is none either, the purpose stays null, RefreshUI draws nothing and OnConfirm
        // sends nothing.
        selectedPurpose =
            (bCreateMode ? ParentUI._FocusedPurpose ?? selectedPurpose : ConstParty.GetPartyPurpose()) ?? Categories.FirstOrDefault();
        // Founding a party does not wait for the interval of an earlier change. In change mode the
        // interval runs on, even if the form is reopened.
        if (bCreateMode)
            fLastModifyTime = double.NegativeInfinity;
        input_power.Text = bCreateMode ? "" : option.require_power.ToString(CultureInfo.InvariantCulture);
        (iPowerLimit, isPrivate) = (option.require_power, option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE);
        RefreshUI();
    }

    void RefreshUI()
    {
        if (selectedPurpose == null)
            return;
        txt_category.Text = GetLanguageText(selectedPurpose.CategoryName);
        txt_purpose.Text = FullNameOf(selectedPurpose);
        check_private.SetActive(isPrivate);
        // Purposes of InstanceType 0 are chosen by size directly in the form; those of other
        // categories are chosen in the popup.
        sizes.SetActive(selectedPurpose.InstanceType == 0);
        GUtil.FillRows(sizes, ConstParty.GetListPurposeDungeonEnable(0), FillSize);
    }

    void FillSize(SceneObject row, TData_PartyPurposeSet purpose)
    {
        GUtil.SetUILabelText(row, "txt", SizeOf(purpose));
        // Compared by MatchID, so the mark does not depend on both being the same object.
        row.Get<Button>().NormalSprite = purpose.MatchID == selectedPurpose.MatchID ? "tab_on" : "tab";
        GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => OnSelectPurpose(purpose));
    }

    /// <summary>
    /// Common target of the size buttons and of both popups. It changes only the form; nothing is
    /// sent before OnConfirm.
    /// </summary>
    void OnSelectPurpose(TData_PartyPurposeSet purpose)
    {
        selectedPurpose = purpose;
        RefreshUI();
    }

    bool MayApply => Clock.Time > fLastModifyTime + fModifyInterval;

    protected override void OnUpdate()
    {
        // Acts only when the button's state differs from MayApply, so the reason is not set again
        // on every update.
        if (btn_apply.Interactable != MayApply)
            WhyNot.Set(btn_apply, MayApply, "UI_Why_JustDone");
    }

    [Callable]
    public void OnClickPartyPurpose_Category() => PopupPartyPurposeSelect.ShowUI(Categories, OnSelectPurpose, true);

    [Callable]
    public void OnClickPartyPurpose_Purpose()
    {
        // The popup opens only if there is a real choice, that is, more than one enabled purpose
        // in a category other than 0.
        if (
            selectedPurpose is { InstanceType: not 0 and var category }
            && ConstParty.GetListPurposeDungeonEnable(category) is { Count: > 1 } choices
        )
            PopupPartyPurposeSelect.ShowUI(choices, OnSelectPurpose, false);
    }

    [Callable]
    public void ValidateInputValue()
    {
        // Reset first, so that empty or refused text leaves no demand instead of the previous
        // number.
        iPowerLimit = 0;
        if (input_power.Text.Length == 0)
            return;
        // NumberStyles.None accepts digits only, without sign, spaces or separators. The text 1200
        // gives 1200, while -5 and 1000000 are refused and the field is emptied.
        if (int.TryParse(input_power.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var power) && power <= MostPower)
            iPowerLimit = power;
        else
            input_power.Text = "";
    }

    [Callable]
    public void OnClickPrivateCheck()
    {
        isPrivate = !isPrivate;
        RefreshUI();
    }

    [Callable]
    public void OnConfirm()
    {
        if (selectedPurpose == null || !MayApply)
            return;
        // The interval starts with sending, not with an answer, so a second click right after the
        // first is ignored.
        fLastModifyTime = Clock.Time;
        var option = new PARTY_OPTION
        {
            match_id = selectedPurpose.MatchID,
            access_type = isPrivate ? PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE : PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC,
        };
        if (iPowerLimit > 0)
            option.require_power = iPowerLimit;
        if (bIsCreateMode)
            GamePacket.instance.SendReq_CreateParty(option);
        else
            GamePacket.instance.SendReq_ChangePartyOption(option);
    }
}

/// <summary>Popup for choosing a party's purpose: first its category, then one purpose if there are several.</summary>
public sealed class PopupPartyPurposeSelect : ZonePopup<PopupPartyPurposeSelect>
{
    public Label txt_title;
    public UIScrollViewRecycle list;

    public static void ShowUI(List<TData_PartyPurposeSet> choices, Action<TData_PartyPurposeSet> chosen, bool bIsCategory)
    {
        // An empty list must stop here, because Ask reads the first choice.
        if (Self.Is(out var popup) && choices.Count > 0)
            popup.Ask(choices, chosen, bIsCategory);
    }

    void Ask(List<TData_PartyPurposeSet> choices, Action<TData_PartyPurposeSet> chosen, bool bIsCategory)
    {
        Show();
        txt_title.Text = bIsCategory ? GetLanguageText("UI_Party_PartyPurpose") : GetLanguageText("UI_PartyMatch_Creat_DungeonSelect");
        // All purposes are listed, including those that cannot be chosen. Outside category mode
        // the first choice decides which dungeons appear, so the choices must share one
        // InstanceType.
        list.Show(
            bIsCategory ? ConstParty.GetListPurposeCategoryAll() : ConstParty.GetListPurposeDungeonAll(choices[0].InstanceType),
            (row, purpose) =>
            {
                // A category is represented by its first open purpose.
                var open = choices.Find(choice =>
                    bIsCategory ? choice.InstanceType == purpose.InstanceType : choice.MatchID == purpose.MatchID
                );
                var icon = GUtilCore.GetChild<Sprite>(row, "spr_icon");
                if (bIsCategory)
                    PartyTab.ShowCategoryIcon(icon, purpose);
                else
                    PartyTab.ShowIcon(icon, purpose);
                GUtil.SetUILabelText(row, "txt_name", bIsCategory ? GetLanguageText(purpose.CategoryName) : PartyTab.NameOf(purpose));
                // A row without a counterpart among the choices is covered and gets the reason
                // from WhyClosed.
                GUtilCore.SetActive(row, "blind", open == null);
                WhyNot.Set(row.Get<Button>(), open == null ? PartyTab.WhyClosed(purpose) : null);
                GUtil.SetUIButtonOnClickEvent(
                    row.Get<Button>(),
                    () =>
                    {
                        // Asked again at the click, since the purpose may have closed after the
                        // list was drawn.
                        if (!ConstParty.IsPurposeSelectable(open))
                            return;
                        CloseSelf();
                        // Returns the matching choice and not the row's purpose; in category mode
                        // these can differ, as the row only stands for its category.
                        chosen(open);
                    }
                );
            }
        );
        list.ResetPosition();
    }
}
