namespace Vandor.LocalServer;

/// <summary>Marks a field of a saved record that isn't saved itself: it has no meaning after a restart.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class FleetingAttribute : Attribute;
