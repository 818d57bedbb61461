import { createOtherConsole } from '../../support/otherConsole';
import { deviceGallery, galleryVerbs } from '../../support/show/galleryVerbs';
import { A } from '../../support/showBench';
import { type Action, onRoute, type Turn } from '../action';

/** How many pictures the gallery may hold. Its growth would otherwise pass for a leak. */
const MOST_PICTURES = 6;
const TILES = `${deviceGallery(A)} .source-tile`;
const NAME = 'Picture';
const COLOURS = ['red', 'blue', 'lime', 'white'];

/** Opens the gallery for an action, and afterwards the inputs again, where other actions expect them. */
const inGallery = (act: (turn: Turn) => Promise<void>) => async (turn: Turn) => {
  const { openTab } = galleryVerbs(turn);
  await openTab('BKG');
  await turn.until(deviceGallery(A));
  try {
    await act(turn);
  } finally {
    await turn.clickAny('.source-library .title-bar [role=tab]:first-child');
  }
};

/** Deletes imported pictures, as a second console does. */
async function deleteImported(turn: Turn): Promise<void> {
  const { other, device } = createOtherConsole(turn.simulator.service);
  const imported = device(A).pictureList.filter(({ general }) => general.name.startsWith(NAME));
  other('DELETE picture', { sn: A, body: { pictureIds: imported.map(({ pictureId }) => pictureId) } });
  await turn.endPreparation();
}

const PICTURES: Action[] = [
  {
    kind: 'import a picture',
    copies: 2,
    reach: 'edit',
    run: inGallery(async (turn) => {
      const { dice, simulator } = turn;
      const countPictures = () => simulator.service.state.devices[A]?.pictureList.length ?? 0;
      if ((await turn.count(TILES)) >= MOST_PICTURES) await deleteImported(turn);
      const before = countPictures();
      const name = `${NAME} ${dice.whole(0, 99_999)}`;
      turn.note(name);
      const colours = [dice.pick(COLOURS), dice.pick(COLOURS)] as const;
      await galleryVerbs(turn).dropFiles(A, [{ name: `${name}.png`, width: 1920, height: 1080, colours }]);
      await turn.until(`${TILES}[data-name="${name}"]`);
      await turn.untilCalm();
      if (countPictures() <= before) throw new Error(`${name} has not reached the device.`);
    }),
  },
];

export const PICTURE_ACTIONS = onRoute('/editor', PICTURES);
