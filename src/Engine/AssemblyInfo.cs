using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Vandor.Engine.Tests")]
[assembly: InternalsVisibleTo("Vandor.Engine.Raylib")]
