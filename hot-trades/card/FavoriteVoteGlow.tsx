import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

import { HOT_TRADES_VOTE_GLOW } from '../cardConstants';
import type { HotCardVote } from '../hotCards';

/** Where cards are shown. */
export type HotCardSurface = 'hotTrades';

const COLORS = {
  hotTrades: {
    agree: { centre: 'rgb(29,185,106)', centreOpacity: 0.2, halo: 'rgb(134,239,172)', haloOpacity: 0.07 },
    disagree: { centre: 'rgb(224,53,53)', centreOpacity: 0.13, halo: 'rgb(254,202,202)', haloOpacity: 0.05 },
  },
};

interface FavoriteVoteGlowProps {
  /** The id of the card. */
  uid: string;
  vote: HotCardVote;
  surface?: HotCardSurface;
}

export function FavoriteVoteGlow({ uid, vote, surface = 'hotTrades' }: FavoriteVoteGlowProps) {
  const { width, height } = HOT_TRADES_VOTE_GLOW;
  const { centre, centreOpacity, halo, haloOpacity } = COLORS[surface][vote];
  const id = `voteGlow_${uid.replace(/\W/g, '_')}`;
  return (
    <Svg width={width} height={height}>
      <Defs>
        <RadialGradient id={id} cx="50%" cy="70%" fx="50%" fy="70%" r="66%" gradientTransform="scale(1.08 0.92)">
          <Stop offset="0%" stopColor={centre} stopOpacity={centreOpacity} />
          <Stop offset="42%" stopColor={halo} stopOpacity={haloOpacity} />
          <Stop offset="76%" stopColor={halo} stopOpacity={0} />
          <Stop offset="100%" stopColor={halo} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width={width} height={height} fill={`url(#${id})`} />
    </Svg>
  );
}
