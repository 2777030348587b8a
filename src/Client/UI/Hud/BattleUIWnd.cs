namespace Vandor.Client;

/// <summary>Skills and potions under the number keys.</summary>
public sealed partial class BattleUIWnd : Component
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
    readonly ITEM_INFO[] _drinks = new ITEM_INFO[2];
    Slot _evade;
    int _level = -1;

    protected override void OnStarted()
    {
        ConstItem.mRefreshPotionItem += ForgetDrinks;
        for (var i = 0; i < _skills.Length; i++) _skills[i] = new(Owner.Find($"slot_{i + 1}"));
        for (var i = 0; i < _potions.Length; i++) _potions[i] = new(Owner.Find($"potion_{i + 1}"));
        _evade = new(Owner.Find("slot_evade"));
        FindCompanionSlots();
    }

    protected override void OnDestroyed() => ConstItem.mRefreshPotionItem -= ForgetDrinks;
    void ForgetDrinks() => _level = -1;

    [Callable] public void OnClick_Slot(int slot) => PlayerInput.UseSlot(slot);
    [Callable] public void OnClick_Evade() => PlayerInput.Evade();
    [Callable] public void OnClick_Potion(int type) => ItemActions.DrinkPotion((ePotionType)type);

    protected override void OnUpdate()
    {
        for (var i = 0; i < _skills.Length; i++) ShowSkill(_skills[i], GetSkillIdFromSkillSlotList(i + 1));
        ShowSkill(_evade, ConstSkill._skillInfoMgr._evadeSkillId);
        ShowCompanions();
        // Which potion is the best one changes with the bag and with my level.
        var searches = _level != ConstUtil.GetCurrentLevel();
        _level = ConstUtil.GetCurrentLevel();
        for (var i = 0; i < _potions.Length; i++)
        {
            var type = (ePotionType)(i + 1);
            if (searches) _drinks[i] = ItemActions.PotionOf(type);
            ShowPotion(_potions[i], type, _drinks[i]);
        }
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

    static void ShowPotion(Slot slot, ePotionType type, ITEM_INFO potion)
    {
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
