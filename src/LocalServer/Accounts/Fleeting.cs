namespace Vandor.LocalServer;

/// <summary>Stands on a field of a record that is written down: nobody needs it any more when the servers start anew.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class FleetingAttribute : Attribute;
