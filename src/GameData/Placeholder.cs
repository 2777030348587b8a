namespace Vandor.GameData { static class Placeholder; }
