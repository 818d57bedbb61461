/*
 * Imports generated pictures into a device's gallery by dropping files on it, and checks that they
 * arrive both on the page and in the simulated device. The gallery tab is opened around the action
 * and left again whatever happens. When the gallery is full, the pictures of earlier imports are
 * deleted through a second console, which finds them by the prefix of their names.
 */
import { createOtherConsole } from '../../support/otherConsole';
import { deviceGallery, galleryVerbs } from '../../support/show/galleryVerbs';
import { type Action, onRoute, type Turn } from '../action';

/** How many pictures the gallery may hold. Its growth would otherwise pass for a leak. */
const MOST_PICTURES = 6;
const NAME = 'Picture';
const COLOURS = ['red', 'blue', 'lime', 'white'];

/**
 * Opens the gallery of a device whose screens are chosen, and afterwards the inputs again, where other actions expect
 * them.
 */
const inGallery = (act: (turn: Turn, sn: string) => Promise<void>) => async (turn: Turn) => {
  const { openTab } = galleryVerbs(turn);
  await openTab('BKG');
  await turn.until('.device-gallery [data-device]');
  const sn = await turn.page.$eval('.device-gallery [data-device]', (part) => (part as HTMLElement).dataset.device);
  try {
    await act(turn, sn ?? '');
  } finally {
    // Runs after a failure too, since an action that follows would otherwise look for inputs on
    // the wrong tab.
    await turn.clickAny('.source-library .title-bar [role=tab]:first-child');
  }
};

/** Deletes imported pictures, as a second console does. */
async function deleteImported(turn: Turn, sn: string): Promise<void> {
  const { other, device } = createOtherConsole(turn.simulator.service);
  const imported = device(sn).pictureList.filter(({ general }) => general.name.startsWith(NAME));
  other('DELETE picture', { sn, body: { pictureIds: imported.map(({ pictureId }) => pictureId) } });
  await turn.endPreparation();
}

const PICTURES: Action[] = [
  {
    kind: 'import a picture',
    copies: 2,
    reach: 'edit',
    run: inGallery(async (turn, sn) => {
      const { dice, simulator } = turn;
      const tiles = `${deviceGallery(sn)} .source-tile`;
      const countPictures = () => simulator.service.state.devices[sn]?.pictureList.length ?? 0;
      if ((await turn.count(tiles)) >= MOST_PICTURES) await deleteImported(turn, sn);
      // Counted after the clearing. Had six pictures been counted before it and all been deleted,
      // the single new one would fail the check below, as 1 is not more than 6.
      const before = countPictures();
      const name = `${NAME} ${dice.whole(0, 99_999)}`;
      turn.note(name);
      const colours = [dice.pick(COLOURS), dice.pick(COLOURS)] as const;
      await galleryVerbs(turn).dropFiles(sn, [{ name: `${name}.png`, width: 1920, height: 1080, colours }]);
      await turn.until(`${tiles}[data-name="${name}"]`);
      await turn.untilCalm();
      // A tile alone is no proof, as it shows only what the page believes. The device's own list
      // must have grown.
      if (countPictures() <= before) throw new Error(`${name} has not reached the device.`);
    }),
  },
];

export const PICTURE_ACTIONS = onRoute('/editor', PICTURES);
