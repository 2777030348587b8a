namespace Vandor.Client;

/// <summary>The main screen: everything around the edges while one plays.</summary>
public sealed class MainUIWnd : BaseUIWndSingletonDestroyOnLoad<MainUIWnd>
{
    static readonly (eShortcutType Action, eMenuType Menu)[] Keys =
    [
        (eShortcutType.UI_Inventory, eMenuType.Inventory), (eShortcutType.UI_Character, eMenuType.Character), (eShortcutType.UI_Skill, eMenuType.Skill), (eShortcutType.UI_Blacksmith, eMenuType.Blacksmith),
        (eShortcutType.UI_Collection, eMenuType.Collection), (eShortcutType.UI_Quest, eMenuType.Quest), (eShortcutType.UI_Minimap, eMenuType.MiniMap),
    ];

    public override void Create_UIObj() => SetShowWndOnLoad(true);
    protected override void OnStarted() => GameUIWndMgr.instance.MainUIShown += Show;
    protected override void OnDestroySelf() { if (GameUIWndMgr.instance != null) GameUIWndMgr.instance.MainUIShown -= Show; }

    void Show(eMainUICloseType type) => ShowWnd(type == eMainUICloseType.Init);

    protected override void OnUpdate()
    {
        if (!KeyboardShortCutManager.IsKeyboardPlay || !ConstUtil.IsAbleUIShortCutKeyInput() || !Globals.isEnteredZone) return;
        foreach (var (action, menu) in Keys) if (KeyboardShortCutManager.instance.GetKeyDown(action)) OpenMenu((int)menu);
        if (Input.Down(Key.B)) OpenMenu((int)eMenuType.Shop);
        if (Input.Down(Key.F10)) OpenMenu((int)eMenuType.Setting);
    }

    /// <summary>Opens a window; the one that is open closes.</summary>
    [Callable] public void OpenMenu(int menu)
    {
        var windows = GameUIWndMgr.instance;
        if (windows.IsWindows((eMenuType)menu)) { windows.CloseWindow(); return; }
        SoundMgr.instance.PlaySoundEffect("UI_Open");
        windows.OpenWindow((eMenuType)menu, false);
    }

    [Callable] public void OnClick_Auto() => AutoPlayMgr.Toggle();
    [Callable] public void OnClick_Exit() => ReConnectUIMgr.instance.OnClick_BackButton();
}

/// <summary>Who I am and how I fare.</summary>
public sealed class PlayerStateUI : Component
{
    public Label txt_name, txt_level, txt_hp, txt_mp, txt_exp;
    public ProgressBar gauge_hp, gauge_mp, gauge_rage, gauge_exp;
    public Sprite spr_class, spr_danger;

    (int, int, int, int) _shown = (-1, 0, 0, 0);
    (string, int, long) _who;

    protected override void OnUpdate()
    {
        var my = ConstUtil.GetMyCharInfo();
        if (my._objectId == 0) return;
        var (hp, maxHp, mp, maxMp) = ((int)MathF.Ceiling(my.GetStatValue(STAT_TYPE.HP)), (int)my.GetStatValue(STAT_TYPE.MaxHP), (int)my.GetStatValue(STAT_TYPE.MP), (int)my.GetStatValue(STAT_TYPE.MaxMP));
        if (_shown != (hp, maxHp, mp, maxMp))
        {
            _shown = (hp, maxHp, mp, maxMp);
            txt_hp.Text = $"{hp} / {maxHp}";
            txt_mp.Text = $"{mp} / {maxMp}";
        }
        gauge_hp.Value = Glide(gauge_hp.Value, GUtilCore.CalcRate(hp, (float)maxHp));
        gauge_mp.Value = Glide(gauge_mp.Value, GUtilCore.CalcRate(mp, (float)maxMp));
        gauge_rage.Value = Glide(gauge_rage.Value, my.GetStatValue(STAT_TYPE.Rage) / 100);
        // The rim of the screen glows when it gets dangerous.
        var danger = maxHp > 0 && hp < maxHp * 0.3f ? 0.35f + 0.25f * MathF.Sin(Clock.Time * 5) : 0;
        spr_danger.Alpha = Maths.MoveTowards(spr_danger.Alpha, danger, Clock.Delta * 2);
        if (_who == (my._charName, my._level, my._exp)) return;
        _who = (my._charName, my._level, my._exp);
        txt_name.Text = my._charName;
        txt_level.Text = my._level.ToString();
        GUtil.SetUISpriteAtlasSpr(spr_class, "MainUI_Atlas2", GExcelTableMgr.ClassTable.TryGetData(my._classId)?.IconSprite ?? "");
        var needed = GExcelTableMgr.PlayerCharacterLevelTable.TryGetData(my._level)?.RequireExp ?? 0;
        gauge_exp.Value = needed > 0 ? (float)my._exp / needed : 1;
        txt_exp.Text = needed > 0 ? $"{100f * my._exp / needed:0.0}%" : "";
    }

    static float Glide(float from, float to) => Maths.MoveTowards(from, to, Math.Max(0.2f, MathF.Abs(to - from) * 6) * Clock.Delta);
}

/// <summary>Whom I am after.</summary>
public sealed class TargetInfoUI : Component
{
    public SceneObject root;
    public Label txt_name, txt_hp;
    public ProgressBar gauge;

    BaseAIEntity _target;

    protected override void OnUpdate()
    {
        var will = NetObjectMgr.MyPlayer == null ? null : NetObjectMgr.MyPlayer.Get<BasePlayerController>();
        var target = will == null ? null : will.Target;
        var shown = target != null && !target.IsDead;
        root.SetActive(shown);
        if (!shown) return;
        if (target != _target)
        {
            _target = target;
            txt_name.Text = $"{ConstUtil.StringFormatKey("UI_Char_Level", target.mNetObjectInfo._level)}  {target._name}";
            gauge.Value = target.Health / target.MaxHealth;
        }
        gauge.Value = Maths.MoveTowards(gauge.Value, target.Health / target.MaxHealth, Clock.Delta * 1.5f);
        txt_hp.Text = $"{100 * target.Health / target.MaxHealth:0}%";
    }
}

/// <summary>Skills and potions under the number keys.</summary>
public sealed class BattleUIWnd : Component
{
    sealed class Slot(SceneObject root)
    {
        public readonly SceneObject Root = root;
        public readonly Sprite Icon = root.Find("icon").Get<Sprite>(), Cool = root.Find("cool").Get<Sprite>();
        public readonly Label Time = root.Find("txt_time").Get<Label>(), Amount = root.Find("txt_amount").Get<Label>();
        public int Shown = -1, Seconds;
        public long Left = -1;
        public bool Ready = true;
    }

    readonly Slot[] _skills = new Slot[9], _potions = new Slot[2];
    Slot _evade;

    protected override void OnStarted()
    {
        for (var i = 0; i < _skills.Length; i++) _skills[i] = new(Owner.Find($"slot_{i + 1}"));
        for (var i = 0; i < _potions.Length; i++) _potions[i] = new(Owner.Find($"potion_{i + 1}"));
        _evade = new(Owner.Find("slot_evade"));
    }

    [Callable] public void OnClick_Slot(int slot) => PlayerInput.UseSlot(slot);
    [Callable] public void OnClick_Evade() => PlayerInput.Evade();
    [Callable] public void OnClick_Potion(int type) => ItemActions.DrinkPotion((ePotionType)type);

    protected override void OnUpdate()
    {
        var group = ConstSkill.GetCurrentSkillGroupNo();
        for (var i = 0; i < _skills.Length; i++) ShowSkill(_skills[i], ConstSkill.GetRegistedSkillId(i + 1, group));
        ShowSkill(_evade, ConstSkill._skillInfoMgr._evadeSkillId);
        for (var i = 0; i < _potions.Length; i++) ShowPotion(_potions[i], (ePotionType)(i + 1));
    }

    static void ShowSkill(Slot slot, int skillId)
    {
        var skill = ConstSkill.GetSkillInfo(skillId);
        if (slot.Shown != skillId)
        {
            slot.Shown = skillId;
            slot.Icon.Owner.SetActive(skill != null);
            if (skill != null) GUtil.SetUISpriteAtlasSpr(slot.Icon, skill._skillData.IconAtlas, skill._skillData.IconSprite);
        }
        ShowWait(slot, skill?.GetRemainCoolTimeRate() ?? 0, skill?.GetRemainCoolTime() ?? 0);
        var payable = skill == null || skill.CanPaySkillCostValue();
        slot.Icon.Color = payable ? Color.White : new Color(0.42f, 0.45f, 0.62f);
    }

    static void ShowPotion(Slot slot, ePotionType type)
    {
        var potion = ItemActions.PotionOf(type);
        var id = potion?.item_id ?? 0;
        if (slot.Shown != id)
        {
            slot.Shown = id;
            slot.Icon.Owner.SetActive(potion != null);
            if (GExcelTableMgr.ItemTable.TryGetData(id) is { } row) GUtil.SetUISpriteAtlasSpr(slot.Icon, row.IconAtlas, row.IconSprite);
        }
        var left = potion?.amount ?? 0;
        if (slot.Left != left) slot.Amount.Text = (slot.Left = left) > 0 ? left.ToString() : "";
        ShowWait(slot, ItemActions.PotionWait(type), ItemActions.PotionWait(type) * 5);
    }

    static void ShowWait(Slot slot, float rate, float seconds)
    {
        slot.Cool.Fill = rate;
        var whole = (int)MathF.Ceiling(seconds);
        if (slot.Seconds != whole) slot.Time.Text = (slot.Seconds = whole) > 0 ? whole.ToString() : "";
        var ready = rate <= 0;
        // A short flash tells that it can be used again.
        if (ready && !slot.Ready) TweenScale.Begin(slot.Root, 0.16f, Vector3.One).From = new Vector3(1.16f);
        slot.Ready = ready;
    }
}

/// <summary>What the story asks for. A click sends the hero on his way.</summary>
public sealed class QuestTrackerUI : Component
{
    public Label txt_title, txt_desc;
    public Sprite spr_auto;

    (int, int, int, QUEST_PROGRESS_TYPE) _shown = (-1, 0, 0, 0);

    protected override void OnUpdate()
    {
        spr_auto.Alpha = AutoPlayMgr.On ? 0.65f + 0.35f * MathF.Sin(Clock.Time * 4) : 0;
        var info = ConstQuest.GetMainQuestProgressInfo();
        var now = info == null ? default : (info.quest_id, info.quest_objective_index, info.quest_objective_value, info.quest_progress_type);
        if (_shown == now) return;
        _shown = now;
        var objective = info == null ? null : GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index);
        txt_title.Text = info == null || GExcelTableMgr.QuestTable.TryGetData(info.quest_id) is not { } quest ? ConstUtil.GetLanguageText("UI_Quest_None") : ConstUtil.GetLanguageText(quest.Name);
        txt_desc.Text = objective == null ? "" : info.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED ? $"[8fe08a]{ConstUtil.GetLanguageText("UI_Quest_Complete")}[-]"
            : objective.ObjectiveValue > 1 ? $"{ConstUtil.GetLanguageText(objective.Descriptions)}  [ffd27a]{info.quest_objective_value}/{objective.ObjectiveValue}[-]" : ConstUtil.GetLanguageText(objective.Descriptions);
    }

    [Callable] public void OnClick_Quest()
    {
        if (ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED } done) PopupQuestComplete.Open(done);
        else AutoPlayMgr.Toggle();
    }
}

/// <summary>The land around me, north up.</summary>
public sealed class MinimapUI : Component
{
    const float Scale = 2.1f, Reach = 46;

    public Picture map;
    public SceneObject me, mark;
    public Label txt_zone;

    readonly List<Sprite> _marks = [];
    int _zone;
    float _showAt;

    protected override void OnUpdate()
    {
        var player = NetObjectMgr.MyPlayer;
        if (player == null) return;
        var zone = ConstUtil.GetMyCharInfo().mZoneData;
        if (_zone != zone.ZoneID)
        {
            _zone = zone.ZoneID;
            txt_zone.Text = ConstUtil.GetLanguageText(zone.Name);
            GUtil.SetUITexture(map, zone.MiniMapSprite);
            (map.Width, map.Height) = ((int)(zone.SizeX * Scale), (int)(zone.SizeZ * Scale));
        }
        map.Transform.LocalPosition = new((zone.MiniMapCenterX - player.Pos.X) * Scale, (zone.MiniMapCenterZ - player.Pos.Z) * Scale, 0);
        me.Transform.LocalEuler = new(0, 0, -player.RotationAngle);
        if (Clock.Time < _showAt) return;
        _showAt = Clock.Time + 0.1f;
        var used = 0;
        var objective = QuestMgr.CurrentObjective();
        foreach (var entity in NetObjectMgr.instance.All.Concat(NetObjectMgr.instance.Placed))
        {
            if (entity == null || entity == player || entity.IsDead || !ConstUtil.IsInnerDistance(entity.Pos, player.Pos, Reach)) continue;
            if (used == _marks.Count) _marks.Add(GUtilCore.NewPrefabGameObj(mark, mark.Transform.Parent.Owner, "mark").Get<Sprite>());
            var shown = _marks[used++];
            shown.Owner.SetActive(true);
            shown.Transform.LocalPosition = new((entity.Pos.X - player.Pos.X) * Scale, (entity.Pos.Z - player.Pos.Z) * Scale, 0);
            var wanted = objective != null && objective.ParameterValue2 == entity._entityId;
            (shown.SpriteName, shown.Color, shown.Width, shown.Height) = entity switch
            {
                BaseNPC { IsMonster: true } => ("disc", wanted ? new Color(1, 0.82f, 0.35f) : new Color(1, 0.4f, 0.34f), 8, 8),
                BaseNPC when wanted => ("map_quest", Color.White, 24, 24),
                BaseNPC => ("map_npc", Color.White, 18, 18),
                BasePortal => ("map_portal", Color.White, 22, 22),
                BaseGather => ("map_gather", wanted ? new Color(1, 0.95f, 0.5f) : Color.White, 16, 16),
                _ => ("disc", new Color(0.5f, 0.8f, 1), 9, 9),
            };
        }
        for (; used < _marks.Count; used++) _marks[used].Owner.SetActive(false);
    }
}

/// <summary>What came in lately: experience, coins, finds.</summary>
public sealed class HudFeed : Component
{
    const int Lines = 6;
    const float Stay = 3.5f, Fade = 0.6f;

    readonly List<(Label Text, Sprite Icon, float Since)> _lines = [];
    public SceneObject line;

    static HudFeed _instance;
    static void ResetStatics() => _instance = null;
    protected override void OnCreated() => _instance = this;

    public static void Add(string text, string atlas, string sprite)
    {
        if (_instance == null) return;
        var it = _instance;
        var root = it._lines.Count < Lines ? GUtilCore.NewPrefabGameObj(it.line, it.Owner, "line") : it._lines[0].Text.Owner;
        if (it._lines.Count == Lines) it._lines.RemoveAt(0);
        root.SetActive(true);
        var (label, icon) = (root.Get<Label>(), root.GetInChildren<Sprite>(inactive: true));
        label.Text = text;
        GUtil.SetUISpriteAtlasSpr(icon, atlas, sprite);
        it._lines.Add((label, icon, Clock.Time));
    }

    protected override void OnUpdate()
    {
        for (var i = 0; i < _lines.Count; i++)
        {
            var (label, icon, since) = _lines[i];
            var age = Clock.Time - since;
            label.Alpha = icon.Alpha = Math.Clamp((Stay + Fade - age) / Fade, 0, 1);
            var place = new Vector3(0, (_lines.Count - 1 - i) * 27, 0);
            label.Transform.LocalPosition = Vector3.Lerp(label.Transform.LocalPosition, place, Math.Min(1, Clock.Delta * 14));
        }
    }
}

/// <summary>What people say, and my own words.</summary>
public sealed class ChatUI : Component
{
    const int Shown = 7;
    const float Rest = 12;

    public Label txt_lines;
    public TextInput input;
    public Widget back;

    static readonly List<string> _lines = [];
    static ChatUI _instance;
    static void ResetStatics() { _instance = null; _lines.Clear(); }
    float _newsAt = -Rest;

    protected override void OnCreated() => _instance = this;
    protected override void OnStarted() => input.Owner.SetActive(false);

    public static void Say(string who, string text, MESSAGE_TYPE type)
    {
        var color = type switch { MESSAGE_TYPE.MESSAGE_WORLD => "ffd27a", MESSAGE_TYPE.MESSAGE_PERSONAL => "ff9ade", MESSAGE_TYPE.MESSAGE_PARTY => "8fd8ff", MESSAGE_TYPE.MESSAGE_GUILD => "8fe08a", _ => "f2ecdd" };
        // What somebody writes must not change how the lines look.
        _lines.Add($"[{color}]{(who.Length > 0 ? who + ": " : "")}[-]{text.Replace("[", "[\u200b")}");
        if (_lines.Count > Globals.MaxChatHistory) _lines.RemoveAt(0);
        if (_instance == null) return;
        _instance.txt_lines.Text = string.Join('\n', _lines.TakeLast(Shown));
        _instance._newsAt = Clock.Time;
    }

    protected override void OnUpdate()
    {
        var writing = input.Owner.Active;
        if (!writing && !TextInput.AnyFocused && (Input.Down(Key.Return) || Input.Down(Key.KeypadEnter))) { Open(); return; }
        if (writing && !input.Focused) input.Owner.SetActive(false);
        var wanted = writing ? 1 : Math.Clamp(_newsAt + Rest - Clock.Time, 0, 1);
        txt_lines.Alpha = Maths.MoveTowards(txt_lines.Alpha, wanted, Clock.Delta * 4);
        back.Alpha = Maths.MoveTowards(back.Alpha, wanted * 0.55f, Clock.Delta * 4);
    }

    long _whisperTo;

    /// <summary>The next line is for one person only.</summary>
    public static void Whisper(long charId, string name)
    {
        if (_instance == null) return;
        _instance.Open();
        _instance._whisperTo = charId;
        Say("", ConstUtil.StringFormatKey("UI_Chat_WhisperTo", name), MESSAGE_TYPE.MESSAGE_PERSONAL);
    }

    [Callable] public void Open()
    {
        _whisperTo = 0;
        input.Owner.SetActive(true);
        input.Text = "";
        input.Focused = true;
    }

    [Callable] public void OnSubmit()
    {
        var text = input.Text.Trim();
        if (text.Length > 0) GamePacket.instance.SendReq_Chat(_whisperTo == 0 ? MESSAGE_TYPE.MESSAGE_ZONE : MESSAGE_TYPE.MESSAGE_PERSONAL, text, _whisperTo);
        input.Focused = false;
        input.Owner.SetActive(false);
    }
}

/// <summary>How far a work has come.</summary>
public sealed class GatherEventUI : Component
{
    public SceneObject root;
    public ProgressBar gauge;

    protected override void OnUpdate()
    {
        var shown = QuestMgr.IsGathering && QuestMgr.instance.GatherProgress > 0;
        root.SetActive(shown);
        if (shown) gauge.Value = QuestMgr.instance.GatherProgress;
    }
}
