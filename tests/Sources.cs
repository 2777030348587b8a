namespace Vandor;

/// <summary>Finds files of the source tree, from wherever the tests run.</summary>
static class Sources
{
    /// <summary>The full path of a file or folder that is named from the root of the source tree.</summary>
    public static string FindUp(string path)
    {
        for (var folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
            if (Path.Exists(Path.Combine(folder, path)))
                return Path.Combine(folder, path);
        throw new FileNotFoundException(path);
    }
}
