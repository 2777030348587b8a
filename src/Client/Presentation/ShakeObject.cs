namespace Vandor.Client;

/// <summary>Component that shakes its object for a while.</summary>
public sealed class ShakeObject : Component
{
    const float Pause = 0.01f;

    bool isShake;
    Vector3 originPos;

    /// <summary>Starts shaking, by at most <paramref name="shakeGap"/>. Ignored while the object is already shaking.</summary>
    public void StartShake(float shakeGap, float time)
    {
        if (isShake)
            return;
        (originPos, isShake) = (Transform.LocalPosition, true);
        StartRoutine(Jitter(shakeGap));
        Delay(End, time);
    }

    IEnumerator Jitter(float gap)
    {
        while (true)
        {
            yield return Wait.Seconds(Pause);
            if (!isShake)
                yield break;
            Transform.LocalPosition = originPos + new Vector3(Dice.Range(-gap, gap), Dice.Range(-gap, gap), 0);
        }
    }

    void End()
    {
        Transform.LocalPosition = originPos;
        isShake = false;
    }
}
