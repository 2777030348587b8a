using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Vandor.Engine.Raylib")]
[assembly: InternalsVisibleTo("Vandor.Benchmarks")]
[assembly: InternalsVisibleTo("Vandor.Play.Tests")]
