namespace Vandor.Client;

/// <summary>Base of the widgets that follow an entity on the screen: name plate, target ring and damage numbers. An entity calls the same
/// methods on all of them, and each kind overrides those that concern it.</summary>
public class BaseHUD : Component
{
    public Transform TargetTransform { get; set; }
    public virtual SceneObject MySceneObject => Owner;
    public Transform MyTransform => Transform;

    /// <summary>Whether the followed entity has a head socket.</summary>
    public bool IsHaveSocket { get; set; }
    public bool IsBoss { get; set; }

    public virtual void OnSpawned() { }

    public virtual void OnDespawned() { }

    public virtual void SetText(string text, eEntityType type) { }

    public virtual void SetOffset(Vector3 pos) { }

    public virtual void SetFollowTarget(Transform target, bool isMyAvatar, int entityId, long objectId) { }

    public virtual void ShowTextHUD(string text, float stayTime) { }

    public virtual void ShowDamageHUD(Transform target, bool isMyAvatar, eDamageHUDType type, int amount, float stayTime) { }

    public virtual void SetSliderBarHp(int hp, int hpMax, int shield) { }

    public virtual void SetHUDActive(bool visible) { }

    public virtual void SetHpHUDActive(bool visible) { }

    public virtual void SetIsVisible(bool visible) { }

    /// <summary>Hides the widget for a while. It stays active and follows its entity, so the pool can't give it to another one.</summary>
    public virtual void SetInPicture(bool visible) { }

    public virtual void SetIconActive(int iconType) { }

    public virtual void SetFollowTargetMark(Transform target, int entityId) { }

    public virtual void SetTargetMarkType(bool active) { }

    public virtual void SetHUDColor(Color color) { }

    public virtual void SetGuildInfo(long charId, long guildId, string guildName, GUILD_MARK_INFO mark) { }

    public virtual void SetGuildInfoVisible(bool visible) { }

    public virtual void SetChatVisible(bool visible) { }

    public virtual void SetChat(int messageType, string message) { }

    public virtual void SetBountyCoin(int coin) { }
}
