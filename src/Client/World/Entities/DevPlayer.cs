namespace Vandor.Client;

/// <summary>Hero of any class.</summary>
public class DevPlayer : BasePlayer;
