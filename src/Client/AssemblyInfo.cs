using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Vandor.Client.Tests")]
[assembly: InternalsVisibleTo("Vandor.Play.Tests")]
