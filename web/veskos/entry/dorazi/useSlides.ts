import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '../../foundation/logging/logger';

interface Picture {
  id: number;
  address: string;
}

/** A picture as it is shown. `turn` is another number each time that the same one comes round. */
export interface Slide extends Picture {
  turn: number;
}

interface Slides {
  current?: Slide;
  /** The picture that gives way to the current one. */
  previous?: Slide;
}

/** Loads a picture before it is shown, so that the screen never goes blank in between. */
async function loadPicture(address: string): Promise<void> {
  const image = new Image();
  image.src = address;
  await image.decode();
}

/** Shows pictures in turn, from this one on. One that cannot be loaded is skipped. */
export function useSlides(pictures: readonly Picture[], startId: number, seconds: number, load = loadPicture): Slides {
  const [slides, setSlides] = useState<Slides>({});
  const show = useEffectEvent((picture: Picture) => {
    const { current } = slides;
    if (current?.id === picture.id && current.address === picture.address) return;
    setSlides({ current: { ...picture, turn: (current?.turn ?? 0) + 1 }, previous: current });
  });
  const findShown = useEffectEvent(() => pictures.findIndex(({ address }) => address === slides.current?.address));
  const list = JSON.stringify(pictures);

  useEffect(() => {
    const all: Picture[] = JSON.parse(list);
    const faults = new Set<string>();
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;

    async function showFrom(place: number): Promise<void> {
      for (const [step] of all.entries()) {
        const next = (place + step) % all.length;
        const picture = all[next] as Picture;
        try {
          await load(picture.address);
          if (isOver) return;
          show(picture);
          wait(next + 1);
          return;
        } catch (error) {
          if (isOver) return;
          if (!faults.has(picture.address)) logger.error('[smart screen] a picture cannot be shown', picture, error);
          faults.add(picture.address);
        }
      }
      wait(place);
    }

    function wait(place: number): void {
      timer = setTimeout(() => void showFrom(place), seconds * 1000);
    }

    const shown = findShown();
    const first = all.findIndex(({ id }) => id === startId);
    if (all.length === 0) setSlides({});
    // A change of the show does not cut short what is on the screen.
    else if (shown >= 0) wait(shown + 1);
    else void showFrom(Math.max(0, first));
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [list, startId, seconds, load]);
  return slides;
}
