namespace Vandor.Client;

/// <summary>The red dot on an entry, tab or button. It lights by the rule of its type, and never on an entry that is still locked.</summary>
public sealed class UIBadge : Component
{
    public eCreateType mCreateType;
    public eBadgeType mBadgeType;
    public bool mIsActive;

    SceneObject mGo;
    UISubCategory mSubCategory;

    protected override void OnCreated()
    {
        CreateUI();
        if (mBadgeType != eBadgeType.None)
            SetBadgeType(mCreateType, mBadgeType);
    }

    // The manager would go on holding it, and with it the whole window that is gone.
    protected override void OnDestroyed()
    {
        if (BadgeUIMgr2.IsCreated())
            BadgeUIMgr2.instance.Unregister(this);
    }

    void CreateUI()
    {
        if (mGo != null)
            return;
        mGo = Owner;
        mSubCategory = Transform.Parent.Owner.Get<UISubCategory>();
        ShowBadge(mIsActive);
    }

    public void SetBadgeType(eCreateType createType, eBadgeType badgeType)
    {
        CreateUI();
        (mCreateType, mBadgeType) = (createType, badgeType);
        BadgeUIMgr2.instance.Register(createType, badgeType, this);
        Refresh();
    }

    public void Refresh()
    {
        CreateUI();
        ShowBadge(BadgeRules.IsLit(mBadgeType, mSubCategory != null && mSubCategory.IsLock()));
    }

    /// <summary>For rows whose owner knows the answer.</summary>
    public void ShowBadge(bool bActive)
    {
        CreateUI();
        GUtilCore.SetActive(mGo, bActive);
    }

    public bool IsShown => mGo != null && mGo.Active;
}
