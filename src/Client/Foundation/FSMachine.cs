/*
 * Lets an owner switch between state objects, of which one at a time is current. States are
 * registered first, then ChangeState starts the machine. The owner has to call Update, FixedUpdate
 * and LateUpdate, which go on to the current state only. A change happens at once through
 * ChangeState, or later inside Update when the owner has filled in the fields for a delay.
 */
namespace Vandor.Client;

public abstract class FSM_State<T, U>
{
    protected T owner;
    string mStateName;

    public abstract U StateID { get; }
    public string StateName => mStateName;

    /// <summary>
    /// Keeps the name that ChangeState compares and hands to the other states. Until this call
    /// StateName is null.
    /// </summary>
    public void RegisterState(T entity) => (owner, mStateName) = (entity, StateID.ToString());

    public virtual void BeginState(string PrevState) { }

    public virtual void EndState(string NextState) { }

    public virtual void Update() { }

    public virtual void FixedUpdate() { }

    public virtual void LateUpdate() { }

    public virtual void DefferdChanged() { }
}

/// <summary>State machine. On a change, the old state ends before the new one begins, and each receives the name of the other.</summary>
public class FSMachine<T, U>(T owner, bool bForceChange)
{
    public readonly T Owner = owner;
    public readonly Dictionary<U, FSM_State<T, U>> StateList = [];
    protected string prevStateName = "None";
    public FSM_State<T, U> CurrentState { get; private set; }
    public FSM_State<T, U> PreviousState { get; private set; }
    public bool IsStateChanging { get; private set; }

    // Delayed change of state; set by the owner.
    public bool bDefferdChange;
    public FSM_State<T, U> ChangeNewState;
    public double fDefferdStartTime;
    public float fDefferdTime;

    public void Init() => CurrentState = PreviousState = null;

    public FSM_State<T, U> RegisterState(FSM_State<T, U> state)
    {
        state.RegisterState(Owner);
        // Throws if the ID is already taken, so each state needs its own StateID.
        StateList.Add(state.StateID, state);
        return state;
    }

    public void UnregisterState(FSM_State<T, U> state) => StateList.Remove(state.StateID);

    public void ChangeState(U stateID)
    {
        // Without bForceChange, a request for the current state does nothing; with it, the state
        // ends and begins again.
        if (!bForceChange && CurrentState != null && CurrentState.StateName == stateID.ToString())
            return;
        if (!StateList.TryGetValue(stateID, out var state))
            throw new InvalidOperationException("[!!!!!!!] There is no State associated with that definition.");
        ChangeState(state);
    }

    public void ChangeState(FSM_State<T, U> NewState)
    {
        IsStateChanging = true;
        PreviousState = CurrentState;
        if (CurrentState != null)
        {
            prevStateName = CurrentState.StateName;
            // The old state is still CurrentState during this call, while BeginState below already
            // finds the new one there.
            CurrentState.EndState(NewState.StateName);
        }
        CurrentState = NewState;
        CurrentState.BeginState(prevStateName);
        IsStateChanging = false;
    }

    /// <summary>
    /// A second call leads back again: after a change from A to B, the first goes to A and makes B
    /// the previous state.
    /// </summary>
    public void RevertToPreviousState()
    {
        if (PreviousState != null)
            ChangeState(PreviousState);
    }

    public FSM_State<T, U> GetCurrentState() => CurrentState;

    /// <summary>
    /// Needs a current state, so call it only after the first change.
    /// </summary>
    public U GetCurrentStateID() => CurrentState.StateID;

    public void Update()
    {
        CurrentState?.Update();
        // With a start of 10 and a delay of 0.5, the change waits for the first Update at 10.5 or
        // later. The old state then gets DefferdChanged in place of EndState.
        if (!bDefferdChange || Clock.Time < fDefferdStartTime + fDefferdTime)
            return;
        CurrentState?.DefferdChanged();
        CurrentState = ChangeNewState;
        CurrentState?.BeginState(prevStateName);
        bDefferdChange = IsStateChanging = false;
    }

    public void FixedUpdate() => CurrentState?.FixedUpdate();

    public void LateUpdate() => CurrentState?.LateUpdate();
}
