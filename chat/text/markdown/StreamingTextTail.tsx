import { useEffect, useState } from 'react';
import { Text } from 'react-native';

import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { advanceFadeTrack, buildFadeSpans, FADE_TICK_MS, type FadeTrack, splitGraphemes } from './fade';

/** The body text colours. */
const LIGHT = { rgb: '11,11,11', alpha: 1 };
const DARK = { rgb: '244,244,245', alpha: 0.82 };

/** Reads the clock here and not while drawing, where the React compiler would keep the first answer. */
function fadeNow(track: FadeTrack | null, text: string) {
  const now = performance.now();
  const next = advanceFadeTrack(track, text, now, splitGraphemes);
  return { track: next, ...buildFadeSpans(next, now) };
}

/** The last words of a growing answer: characters that have just arrived fade in. */
export function StreamingTextTail({ value }: { value: string }) {
  const { rgb, alpha } = useIsDarkMode() ? DARK : LIGHT;
  const [fade, setFade] = useState(() => fadeNow(null, value));
  if (fade.track.text !== value) setFade(fadeNow(fade.track, value));

  useEffect(() => {
    if (!fade.pending) return;
    const timer = setTimeout(() => setFade(({ track }) => fadeNow(track, track.text)), FADE_TICK_MS);
    return () => clearTimeout(timer);
  }, [fade]);

  return fade.spans.map(({ text, opacity }, index) =>
    opacity === 1 ? (
      text
    ) : (
      <Text
        key={index}
        allowFontScaling={false}
        style={{ color: `rgba(${rgb},${Math.round(alpha * opacity * 1000) / 1000})` }}
      >
        {text}
      </Text>
    ),
  );
}
