/*
 * Runs the talk popup and the popup for a finished quest, both reached through static methods that
 * find the one popup of their type. Open fills the popup and shows it; if it can't, it goes
 * straight on to what would follow, so a talk's callback runs and a quest is still completed. In a
 * talk, Turn sets up one line, OnUpdate types it out, and OnClick_Next moves on until End closes
 * the popup and runs the callback.
 */
namespace Vandor.Client;

/// <summary>A popup of the main screen that code reaches by its type.</summary>
public abstract class ZonePopup<T> : BasePopup where T : ZonePopup<T>
{
    /// <summary>
    /// The popup must be registered under its class name. The result can be null, so callers check
    /// it.
    /// </summary>
    protected static T Self => PopupUIWnd.TryGetPopupUI<T>(typeof(T).Name);

    public static bool IsOpen => PopupUIMgr.IsCreated() && PopupUIMgr.instance.IsOpen(typeof(T).Name);

    protected void Show() { isCreatedOrSet(); PopupUIMgr.instance.OpenPopup(Owner); }
    public static void Close() { if (Self is var popup && popup != null) PopupUIMgr.instance.AbsoluteClosePopup(popup.Owner); }
}

/// <summary>People's words, line by line.</summary>
public sealed class PopupDialog : ZonePopup<PopupDialog>, PopupUIMgr.IAsked
{
    const float LettersPerSecond = 70;

    public Label txt_name, txt_text;
    public SceneObject functions;

    readonly List<TData_DialogContents> _lines = [];
    List<TData_EntityNpcCommand> _offers = [];
    int _line;
    float _since;
    string _text = "";
    Action _ended;

    /// <summary>With somebody's offers, they stand beside the last line.</summary>
    public static void Open(int dialogId, Action ended, int npcId = 0)
    {
        var popup = Self;
        // Without a popup or any lines the callback still runs, at once, so whatever waits for the
        // end of the talk isn't stuck.
        if (popup == null) { ended(); return; }
        popup._lines.Refill([.. GExcelTableMgr.DialogContentsTable.arrayData.Where(row => row.DialogID == dialogId).OrderBy(row => row.Index)]);
        if (popup._lines.Count == 0) { ended(); return; }
        popup._ended = ended;
        // Id 0 means no offers, and an NPC without rows in the table also gives an empty list.
        popup._offers = npcId == 0 ? [] : GExcelTableMgr.EntityNpcCommandTable.TryGetDataListById(npcId)?.FindAll(NpcCommands.IsKnown) ?? [];
        popup.Turn(0);
        popup.Show();
        if (GameUIWndMgr.instance != null) GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Dialog, true);
    }

    /// <summary>
    /// Expects a valid index into _lines. It empties the label and restarts the clock, from which
    /// OnUpdate works out how much to show.
    /// </summary>
    void Turn(int line)
    {
        _line = line;
        var row = _lines[line];
        _text = ConstUtil.GetLanguageDialogText(row.Contents);
        var speaker = row.Speaker == 2 ? ConstUtil.GetMyCharInfo()._charName : ConstUtil.GetLanguageText(GExcelTableMgr.EntityTable.TryGetData(row.Character1)?.Name ?? "");
        txt_name.Text = speaker;
        txt_text.Text = "";
        _since = Clock.Time;
        // Offers appear only beside the last line; the rows are filled only then.
        functions.SetActive(line == _lines.Count - 1 && _offers.Count > 0);
        if (functions.Active) GUtil.FillRows(functions, _offers, (button, offer) =>
        {
            GUtil.SetUILabelText(button, "txt", ConstUtil.GetLanguageText(offer.Name));
            // The talk ends first, so its callback has run and the popup has been told to close
            // before the command starts something new.
            GUtil.SetUIButtonOnClickEvent(button.Get<Button>(), () => { End(); NpcCommands.Run(offer); });
        });
    }

    protected override void OnUpdate()
    {
        // At 70 letters per second, half a second gives 35 letters; Math.Min stops the slice at
        // the end of the text.
        var letters = (int)((Clock.Time - _since) * LettersPerSecond);
        if (txt_text.Text.Length < _text.Length) txt_text.Text = _text[..Math.Min(letters, _text.Length)];
        if (Input.Down(Key.Space) || Input.Down(Key.Return) || KeyboardShortCutManager.instance.GetKeyDown(eShortcutType.Talk)) OnClick_Next();
    }

    public static void Advance() { if (IsOpen && Self is var popup && popup != null) popup.OnClick_Next(); }

    /// <summary>The whole line first, then the next.</summary>
    [Callable] public void OnClick_Next()
    {
        // With 20 of 80 letters shown, the first press shows all 80 and only the second turns the
        // line. The start time far in the past keeps the letter count high.
        if (txt_text.Text.Length < _text.Length) { (txt_text.Text, _since) = (_text, -1000); return; }
        if (_line + 1 < _lines.Count) Turn(_line + 1);
        else End();
    }

    [Callable] public void OnClick_Skip() => End();
    /// <summary>The back key ends a talk like its last line does.</summary>
    public bool CloseUI() { End(); return false; }

    void End()
    {
        Close();
        if (GameUIWndMgr.instance != null) GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        // The field is cleared before the call, so a second End can't run the callback again, and
        // a callback that opens another talk keeps the new one it sets.
        var ended = _ended;
        _ended = null;
        ended?.Invoke();
    }
}

/// <summary>What a finished quest brings.</summary>
public sealed class PopupQuestComplete : ZonePopup<PopupQuestComplete>
{
    public Label txt_name, txt_exp, txt_gold, txt_item;
    public SceneObject item;
    public Sprite spr_item;

    QUEST_PROGRESS_INFO _info;

    public static void Open(QUEST_PROGRESS_INFO info)
    {
        var popup = Self;
        // Without the popup or the quest's row there is nothing to show, so the completion is
        // requested at once instead of waiting for the button.
        if (popup == null || GExcelTableMgr.QuestTable.TryGetData(info.quest_id) is not { } quest) { Take(info); return; }
        popup._info = info;
        popup.txt_name.Text = ConstUtil.GetLanguageText(quest.Name);
        popup.txt_exp.Text = GUtilCore.NumberToCommaText(quest.RewardExp);
        popup.txt_gold.Text = GUtilCore.NumberToCommaText(quest.RewardGold);
        var reward = GExcelTableMgr.ItemTable.TryGetData(quest.RewardItemID);
        // Hidden when the quest's reward id has no item row, since the popup may still show the
        // item of an earlier quest.
        popup.item.SetActive(reward != null);
        if (reward != null)
        {
            GUtil.SetUISpriteAtlasSpr(popup.spr_item, reward.IconAtlas, reward.IconSprite);
            popup.txt_item.Text = ConstUtil.StringFormatKey("UI_Notice_Item", ConstUtil.GetLanguageText(reward.Name), quest.RewardItemAmount);
        }
        SoundMgr.instance.PlaySoundEffect("UI_NewInfo");
        popup.Show();
    }

    public static void Take(QUEST_PROGRESS_INFO info) =>
        GamePacket.instance.SendReq_CompleteQuest(new QUEST_INFO { quest_category = info.quest_category, quest_id = info.quest_id }, false);

    /// <summary>
    /// Needs the quest that Open stored; before that a click does nothing.
    /// </summary>
    [Callable] public void OnClick_Take() { if (_info != null) Take(_info); }
}
