/*
 * Derives the titles of the layer, source and function areas from a snapshot. Whatever the
 * snapshot lacks is left out of its title, so a partial snapshot never makes `read` fail here.
 */
import * as v from 'valibot';
import { ActiveRegion, AdditionInfoSign } from '../../web/veskos/foundation/enums/businessSnapshot';
import { CommandCategory } from '../../web/veskos/foundation/enums/keyArea';
import { SwitchEffectType } from '../../web/veskos/foundation/enums/presets';
import { findActiveScreen } from '../model/desk/keys/objectKeys';
import type { Desk } from '../model/desk/sections';
import type { DeskView } from './deskView';

const SOURCE_TABS: Record<string, string> = {
  [CommandCategory.input]: 'Inputs',
  [CommandCategory.screenPgm]: 'Screens',
  [CommandCategory.galleryBkg]: 'Gallery',
  [CommandCategory.logo]: 'Logos',
  [CommandCategory.bkg]: 'Backgrounds',
};

/**
 * The content is JSON inside a string. A missing content fails at `v.string()`, so
 * `describeEffect` needs no check of its own.
 */
const takeCutEffect = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ switchEffect: v.object({ type: v.number(), time: v.number() }) }),
);

/**
 * Drops missing and empty words, so no separator is left dangling.
 */
const join = (...words: (string | undefined)[]) => words.filter(Boolean).join(' · ');

export function readCaptions(snapshot: Desk['businessSnapshot']): DeskView['captions'] {
  const read = (sign: AdditionInfoSign) => snapshot.additionInfos?.find(({ infoSign }) => infoSign === sign)?.content;
  const screen = findActiveScreen(snapshot);
  return {
    layers: screen ? join(screen.name, ActiveRegion[screen.activeRegion]) : 'No screen is active',
    sources: join(read(AdditionInfoSign.deviceName), SOURCE_TABS[read(AdditionInfoSign.signalType) ?? '']),
    functions: describeEffect(read(AdditionInfoSign.takeCutEffect)),
  };
}

/**
 * A time of 500 gives "Fade 0.5 s". Every type other than `CUT` is called a fade.
 */
function describeEffect(content: string | undefined): string | undefined {
  const effect = v.safeParse(takeCutEffect, content);
  if (!effect.success) return undefined;
  const { type, time } = effect.output.switchEffect;
  return type === SwitchEffectType.CUT ? 'Cut' : `Fade ${(time / 1000).toFixed(1)} s`;
}
