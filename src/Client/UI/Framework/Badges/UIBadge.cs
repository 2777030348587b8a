namespace Vandor.Client;

/// <summary>Red dot on a menu entry, tab or button. The rule of its type decides whether it shows; a locked entry never has one.</summary>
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

    // The manager would otherwise keep a reference to the destroyed dot, and so to its whole window.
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

    /// <summary>Shows or hides the dot directly, for rows whose owner decides that itself.</summary>
    public void ShowBadge(bool bActive)
    {
        CreateUI();
        GUtilCore.SetActive(mGo, bActive);
    }

    public bool IsShown => mGo != null && mGo.Active;
}
