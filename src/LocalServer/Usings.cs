global using Vandor.Base;
global using static Vandor.LocalServer.Calendar;
global using static Vandor.LocalServer.Money;
global using Vandor.LocalServer.Wire;
global using Vandor.Protocol;
global using Vandor.Protocol.Wire;
global using Rank = Vandor.Protocol.GUILD_MEMBER_GRADE_TYPE;
global using Right = Vandor.Protocol.GUILD_MEMBER_GRADE_AUTHORIZE_TYPE;
