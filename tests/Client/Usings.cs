global using System.Numerics;
global using Vandor.Base;
global using Vandor.Client;
global using static Vandor.Client.ConstUtil;
global using Vandor.Engine;
global using Vandor.Engine.UI;
global using Vandor.GameData;
global using Vandor.Protocol;

[assembly: CollectionBehavior(DisableTestParallelization = true)]
