/*
 * Shows the latest finds as a short stack of lines that slide up and fade. Add is static and
 * reaches the live component through _instance; it puts the newest line at the end of _lines.
 * OnUpdate derives each line's opacity and place from its age and index, so nothing else has to be
 * stored.
 */
namespace Vandor.Client;

/// <summary>What was found lately.</summary>
public sealed class HudFeed : Component
{
    const int Lines = 3;
    const float Stay = 3.5f,
        Fade = 0.6f,
        BelowWindows = 22,
        Middle = 30,
        LineHeight = 27,
        ComesIn = 0.12f;

    readonly List<(Label Text, Sprite Icon, double Since)> _lines = [];
    public SceneObject line;

    static HudFeed _instance;

    static void ResetStatics() => _instance = null;

    protected override void OnCreated() => _instance = this;

    public static void Add(string text, string atlas, string sprite)
    {
        if (_instance == null)
            return;
        var it = _instance;
        // When three lines exist, the oldest one's object is used again. It must be fetched before
        // RemoveAt drops it from the list. Faded lines stay in the list at zero opacity until
        // then.
        var root = it._lines.Count < Lines ? GUtilCore.NewPrefabGameObj(it.line, it.Owner, "line") : it._lines[0].Text.Owner;
        if (it._lines.Count == Lines)
            it._lines.RemoveAt(0);
        root.SetActive(true);
        // Starts one line below the newest place, so that it slides in from there.
        root.Transform.LocalPosition = new(0, -LineHeight, 0);
        var (label, icon) = (root.Get<Label>(), root.GetInChildren<Sprite>(inactive: true));
        label.Text = text;
        GUtil.SetUISpriteAtlasSpr(icon, atlas, sprite);
        it._lines.Add((label, icon, Clock.Time));
    }

    protected override void OnUpdate()
    {
        // What one buys or forges is told below the window.
        var (anchor, height) = (Get<Anchor>(), Moment.Holds(eMoment.Window) ? BelowWindows - UIRoot.Height / 2 : Middle);
        if (anchor.Offset.Y != height)
        {
            anchor.Offset.Y = height;
            anchor.Apply();
        }
        // Only the opacity changes, so lines go on ageing while the feed is hidden.
        Get<Panel>().Alpha = GameUIWndMgr.instance.MainUICloseType == eMainUICloseType.Init ? 1 : 0;
        for (var i = 0; i < _lines.Count; i++)
        {
            var (label, icon, since) = _lines[i];
            var age = (float)(Clock.Time - since);
            // The smaller of rise and fall wins: 0.5 at age 0.06, 1 from 0.12 to 3.5, 0.5 again at
            // 3.8 and 0 from 4.1 on.
            label.Alpha = icon.Alpha = Math.Clamp(Math.Min(age / ComesIn, (Stay + Fade - age) / Fade), 0, 1);
            // The newest line goes to 0 and older ones above it: with three lines the places are
            // 54, 27 and 0.
            var place = new Vector3(0, (_lines.Count - 1 - i) * LineHeight, 0);
            label.Transform.LocalPosition = Vector3.Lerp(label.Transform.LocalPosition, place, Math.Min(1, Clock.Delta * 14));
        }
    }
}
