/*
 * Plays sounds through raylib. Start only makes a channel and lists it; Step, once a frame, lets
 * each channel begin when its file is prepared, feeds the music and drops channels that are over.
 * A channel holds either an alias of samples shared by file or a music stream of its own. What is
 * set before it begins is kept in its fields until Begin can use it.
 */
using Raylib_cs;

namespace Engine;

/// <summary>The sound card. Short sounds lie in memory and share their samples; music is read from its file while it plays.</summary>
sealed class RaylibSpeaker : Speaker, IDisposable
{
    /// <summary>
    /// Up to and including this length a sound is held in memory, unless it loops: looping ones are
    /// streamed however short they are.
    /// </summary>
    const float SecondsInMemory = 10;

    /// <summary>
    /// By file, kept until Dispose. A load that failed stays here too, so that file is not tried
    /// again.
    /// </summary>
    readonly Dictionary<string, Raylib_cs.Sound> _short = [];
    readonly List<RaylibChannel> _playing = [];

    /// <summary>None where there is no sound card.</summary>
    public static RaylibSpeaker? Open()
    {
        if (!Platform.mayHaveSoundCard) return null;
        Raylib.InitAudioDevice();
        // Holds for streams loaded afterwards, so it has to be set before any music is.
        Raylib.SetAudioStreamBufferSizeDefault(32768);      // music survives a frame that takes half a second
        return Raylib.IsAudioDeviceReady() ? new() : null;
    }

    public override Channel Start(Sound sound, bool loop)
    {
        var channel = new RaylibChannel(this, sound, loop);
        _playing.Add(channel);
        return channel;
    }

    public override void Step()
    {
        // Backwards, so that RemoveAt shifts only channels already visited.
        for (var i = _playing.Count - 1; i >= 0; i--)
        {
            // Before the check, so that a channel whose beginning fails leaves in the same frame.
            _playing[i].Step();
            if (_playing[i].isOver) _playing.RemoveAt(i);
        }
    }

    /// <summary>None when the file is gone.</summary>
    Raylib_cs.Sound? Alias(string file)
    {
        // An alias shares the samples but has its own volume, pitch and pan, so one file can sound
        // several times at once.
        if (!_short.TryGetValue(file, out var samples)) _short[file] = samples = Raylib.LoadSound(file);
        return Raylib.IsSoundValid(samples) ? Raylib.LoadSoundAlias(samples) : null;
    }

    public void Dispose()
    {
        // The order matters: aliases go before the samples they share, and everything before the
        // device closes.
        foreach (var channel in _playing) channel.Stop();
        foreach (var samples in _short.Values) Raylib.UnloadSound(samples);
        Raylib.CloseAudioDevice();
    }

    sealed class RaylibChannel(RaylibSpeaker speaker, Sound sound, bool loop) : Channel
    {
        readonly Task<(string File, float Seconds)> _file = sound.Prepare();
        Raylib_cs.Sound? _short;
        Music? _music;
        float _volume = 1, _pitch = 1, _side, _from;
        bool _paused;

        /// <summary>
        /// Set by Stop or a failed beginning, not when the sound has played out: the channel stays
        /// listed until its owner stops it.
        /// </summary>
        public bool isOver { get; private set; }
        /// <summary>It can begin, if need be without its file: then its time passes in silence.</summary>
        public override bool isReady => _short is not null || _music is not null || isOver && _file.IsCompletedSuccessfully;

        public void Step()
        {
            if (isOver) return;
            // Happens once, as afterwards the channel is either ready or over.
            if (!isReady && _file.IsCompleted) Begin();
            if (_music is { } music) Raylib.UpdateMusicStream(music);
        }

        void Begin()
        {
            if (_file.IsFaulted)
            {
                Log.Warn($"\"{sound.address}\" cannot be heard: {_file.Exception!.InnerException!.Message}");
                isOver = true;
                return;
            }
            var (file, seconds) = _file.Result;
            if (seconds <= SecondsInMemory && !loop)
            {
                _short = speaker.Alias(file);
                isOver = _short is null;
                if (_short is not { } effect) return;
                Apply();
                // Drowned, it keeps its alias unplayed: it counts as ready, so the source's clock
                // runs on, and Stop frees the alias.
                if (speaker.IsDrowned(file, _volume, _pitch)) return;
                Raylib.PlaySound(effect);
                // It may have been paused while the file was being prepared.
                if (_paused) Raylib.PauseSound(effect);
            }
            else
            {
                var music = Raylib.LoadMusicStream(file);
                // Music is a struct: this must be set before the copy goes into _music.
                music.Looping = loop;
                _music = music;
                Apply();
                Raylib.PlayMusicStream(music);
                if (_from > 0) Raylib.SeekMusicStream(music, _from);
                if (_paused) Raylib.PauseMusicStream(music);
            }
        }

        public override void Set(float volume, float pitch, float side)
        {
            // AudioSource calls this in every frame it plays; unchanged values need no calls to
            // raylib.
            if ((volume, pitch, side) == (_volume, _pitch, _side)) return;
            (_volume, _pitch, _side) = (volume, pitch, side);
            Apply();
        }

        void Apply()
        {
            if (_short is { } effect)
            {
                Raylib.SetSoundVolume(effect, _volume);
                Raylib.SetSoundPitch(effect, _pitch);
                // From side -1 to 1 this runs from 1 to 0, with 0.5 in the middle.
                Raylib.SetSoundPan(effect, 0.5f - _side / 2);       // here 1 is left
            }
            if (_music is { } music)
            {
                Raylib.SetMusicVolume(music, _volume);
                Raylib.SetMusicPitch(music, _pitch);
                Raylib.SetMusicPan(music, 0.5f - _side / 2);
            }
        }

        public override void Seek(float seconds)
        {
            // Kept for music that has not begun: Begin jumps there.
            _from = seconds;
            if (_music is { } music) Raylib.SeekMusicStream(music, seconds);
        }

        public override void Pause()
        {
            _paused = true;
            if (_short is { } effect) Raylib.PauseSound(effect);
            if (_music is { } music) Raylib.PauseMusicStream(music);
        }

        public override void Resume()
        {
            _paused = false;
            if (_short is { } effect) Raylib.ResumeSound(effect);
            if (_music is { } music) Raylib.ResumeMusicStream(music);
        }

        public override void Stop()
        {
            // A second call, such as from Dispose, must not unload again. Being over also keeps
            // Step from beginning a channel that was stopped while its file was being prepared.
            if (isOver) return;
            isOver = true;
            if (_short is { } effect) { Raylib.StopSound(effect); Raylib.UnloadSoundAlias(effect); }
            if (_music is { } music) { Raylib.StopMusicStream(music); Raylib.UnloadMusicStream(music); }
            (_short, _music) = (null, null);
        }
    }
}
