import { useMemo } from 'react';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { PLAIN_LOOK } from '../diagram/paintWall';
import { WallDiagram } from '../diagram/WallDiagram';
import { buildWallScene } from '../diagram/wallScene';
import { useWallSources } from '../useWallSources';

/** The page on which LED walls are laid out and wired. */
export function LedWallPage() {
  const guid = useScreenStore(({ selectedId }) => selectedId);
  const sources = useWallSources(guid);
  const scene = useMemo(() => buildWallScene(sources), [sources]);
  return <WallDiagram scene={scene} look={PLAIN_LOOK} label="wall" />;
}
