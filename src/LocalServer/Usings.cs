global using Vandor.Base;
global using Vandor.Protocol;
global using Vandor.Protocol.Wire;
global using Vandor.LocalServer.Wire;
