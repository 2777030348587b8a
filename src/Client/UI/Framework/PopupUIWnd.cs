namespace Vandor.Client;

/// <summary>Parent object of all popups. Some are part of the scene, the others are created from their bundle on first use.</summary>
public sealed class PopupUIWnd : Component
{
    const string Bundle = "ingame_popupui";

    static PopupUIWnd m_Instance;

    static void ResetStatics() => m_Instance = null;

    public static PopupUIWnd instance => m_Instance;

    readonly Dictionary<string, SceneObject> mListUIPopup = [];

    protected override void OnCreated() => m_Instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(m_Instance, this))
            m_Instance = null;
    }

    public PopupMessage _popupMessage => Preset<PopupMessage>("PopupMessage");
    public PopupMessageSub _popupMessageSub => Preset<PopupMessageSub>("CENTER_LEFT/PopupMessageSub");
    public PopupSendAsk _popupSendAsk => Preset<PopupSendAsk>("PopupSendAsk");

    public T Preset<T>(string path)
        where T : Component => GUtilCore.TryGetChild<T>(Owner, path);

    SceneObject ParentOf(eAnchorType anchor) => anchor == eAnchorType.None ? Owner : Owner.Find(anchor.ToString());

    /// <summary>Returns a popup by name and creates it if needed; null if the bundle has none.</summary>
    public static SceneObject TryGetPopupUI(string popupName, eAnchorType anchorType = eAnchorType.None)
    {
        if (m_Instance == null)
            return null;
        if (m_Instance.mListUIPopup.TryGetValue(popupName, out var known) && known != null)
            return known;
        var parent = m_Instance.ParentOf(anchorType);
        if (parent == null)
            parent = m_Instance.Owner;
        var found = parent.Find(popupName);
        if (found == null && Resources.Load<SceneObject>(Bundle, popupName).Is(out var template))
            found = GUtilCore.NewPrefabGameObj(template, parent, popupName);
        if (found != null)
            m_Instance.mListUIPopup[popupName] = found;
        return found;
    }

    public static T TryGetPopupUI<T>(string popupName, eAnchorType anchorType = eAnchorType.None)
        where T : Component
    {
        var popup = TryGetPopupUI(popupName, anchorType);
        return popup == null ? null : popup.Get<T>();
    }

    /// <summary>Returns a popup only if it has been created already, else null.</summary>
    public static SceneObject Existing(string popupName) =>
        m_Instance == null ? null : m_Instance.mListUIPopup.GetValueOrDefault(popupName);
}

public enum eAnchorType
{
    None,
    CENTER_LEFT,
    CENTER_RIGHT,
    BOTTOM_CENTER,
}
