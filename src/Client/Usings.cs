global using System.Collections;
global using System.Numerics;
global using Vandor.Base;
global using Vandor.Engine;
global using Vandor.Engine.UI;
global using Vandor.GameData;
global using Vandor.Protocol;
global using Vandor.Protocol.Wire;
