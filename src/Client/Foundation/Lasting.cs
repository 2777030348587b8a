namespace Vandor.Client;

/// <summary>Marks static state that stays the same when the hero changes, such as content, one-time setup, or data about the
/// machine.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Event | AttributeTargets.Class)]
class LastingAttribute(string why) : Attribute
{
    public string Why => why;
}
