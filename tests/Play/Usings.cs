global using Vandor.Base;
global using Vandor.Client;
global using Vandor.Client.Session;
global using Vandor.Engine;
global using Vandor.LocalServer.Wire;
global using Vandor.Protocol;
global using Vandor.Protocol.Wire;
