namespace Vandor.Client;

/// <summary>A player of any class.</summary>
public class DevPlayer : BasePlayer;
