/*
 * Adds up frame time in OnUpdate and, once it exceeds limitTime, calls the method named in message
 * on target, or on the timer's own object if there is no target. SetupTimer only stores the
 * settings, so StartTimer has to follow.
 */
namespace Vandor.Client;

/// <summary>Component that calls a method by name after an interval, once or repeatedly, but at most once per frame.</summary>
public sealed class Timer : Component
{
    public float limitTime = 5;
    public float accumTime;
    public bool loopMode;
    public string message = "";
    public object argument;
    public SceneObject target;
    public bool bAutoDestroy;
    public bool isRunning;
    public int loopCount;

    public void SetupTimer(float time, string msg, bool loop, bool autoDestroy) =>
        (limitTime, message, loopMode, bAutoDestroy) = (time, msg, loop, autoDestroy);

    public void SetupTimer(float time, string msg, object arg, bool loop, bool autoDestroy)
    {
        SetupTimer(time, msg, loop, autoDestroy);
        argument = arg;
    }

    public void SetupTimer(SceneObject receiver, float time, string msg, object arg, bool loop, bool autoDestroy)
    {
        SetupTimer(time, msg, arg, loop, autoDestroy);
        target = receiver;
    }

    public void StartTimer()
    {
        if (string.IsNullOrEmpty(message))
            return;
        (accumTime, loopCount, isRunning) = (0, 0, true);
    }

    public void StartTimer(float ltime)
    {
        limitTime = ltime;
        StartTimer();
    }

    public void StopTimer() => (isRunning, accumTime, loopCount) = (false, 0, 0);

    /// <summary>
    /// Keeps accumTime, so ResumeTimer goes on from there; StopTimer clears it.
    /// </summary>
    public void PauseTimer() => isRunning = false;

    public void ResumeTimer() => isRunning = true;

    public bool IsRunning() => isRunning;

    public int GetLoopCount() => loopCount;

    public float GetTime() => accumTime;

    public void SetTime(float curTime) => accumTime = curTime;

    protected override void OnUpdate()
    {
        if (!isRunning)
            return;
        if (string.IsNullOrEmpty(message))
        {
            isRunning = false;
            return;
        }
        accumTime += Clock.Delta;
        if (accumTime <= limitTime)
            return;
        // Set before the call, so that the called method can stop or restart this timer.
        isRunning = loopMode;
        // A loop carries the surplus over: with a limit of 5, 5.2 seconds leave 0.2. A single run
        // ends at exactly the limit, which GetTime then returns.
        accumTime = loopMode ? accumTime - limitTime : limitTime;
        Calling.Call(target != null ? target : Owner, message, argument);
        // Ends a loop too after its first call, as the timer component is removed; its object
        // isn't destroyed here.
        if (bAutoDestroy)
            Objects.Destroy(this);
        else
            loopCount++;
    }
}
