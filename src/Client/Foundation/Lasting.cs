namespace Vandor.Client;

/// <summary>A static, or all of a class, that is the same for whichever hero plays: what is read from content, set up once, or the machine's own.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Event | AttributeTargets.Class)]
class LastingAttribute(string why) : Attribute
{
    public string Why => why;
}
