/*
 * Pops up a text at a slightly random spot, lets it grow and rise for two seconds, and then
 * returns it to the pool. Show starts the routine Rise, which finishes with End; being disabled
 * early ends it too.
 */
namespace Vandor.Client;

/// <summary>Floating text with the name of a buff or debuff that my hero has just received.</summary>
public sealed class NotifyHUD : BaseHUD
{
    const float Stay = 2,
        Grow = 1.5f;

    public float mSpeed = 0.3f;
    public Label mTxtLabel;

    bool mIsShowing;

    public bool Show(Transform target, string text)
    {
        if (!Owner.ActiveInHierarchy)
            return false;
        mIsShowing = true;
        Transform.Position = new(Dice.Range(-0.5f, 0.5f), Dice.Range(-0.5f, 0f), 0);
        StartRoutine(Rise(text));
        return true;
    }

    IEnumerator Rise(string text)
    {
        mTxtLabel.Text = text;
        Transform.LocalScale = default;
        TweenScale.Begin(Owner, Grow, Vector3.One).Easing = TweenEase.ElasticOut;
        for (var until = Clock.Time + Stay; Clock.Time < until; )
        {
            yield return null;
            Transform.Position += new Vector3(0, mSpeed * Clock.Delta, 0);
        }
        End();
    }

    void End()
    {
        // Cleared before despawning: that disables the object, and OnDisabled would otherwise call
        // End again.
        mIsShowing = false;
        SpawnerMgr.DeSpawn(Owner);
    }

    protected override void OnDisabled()
    {
        StopAllRoutines();
        if (mIsShowing)
            End();
    }
}
