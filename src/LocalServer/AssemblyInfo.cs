using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Vandor.LocalServer.Tests")]
[assembly: InternalsVisibleTo("Vandor.Play.Tests")]
[assembly: InternalsVisibleTo("Vandor.Look")]
