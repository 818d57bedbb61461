import type { Hands, Spot } from './hands';

export const DIALOG = '.action-dialog';
export const DIALOG_OK = `${DIALOG} .ant-modal-footer button:last-child`;

export const listedScreen = (guid: string) => `.screen-list [data-screen="${guid}"]`;
export const output = (sn: string, id: number) => `[data-output=${sn}_${id}]`;
export const connector = (sn: string, id: number) => `[data-connector=${sn}_${id}]`;

/** What an operator does on the page where screens are edited. */
export function screenVerbs({ page, click, until, untilGone, hold, pointAt, tick, chooseFromMenu }: Hands) {
  async function openAddDialog(entry: 'Create screen' | 'Create super screen'): Promise<void> {
    await chooseFromMenu('.screen-list [aria-label="Add screen"]', entry);
    await until('#screen-dialog-name:focus');
  }

  /** Drags a connector to a place. The button stays down. */
  async function holdConnector(sn: string, id: number, over: Spot): Promise<void> {
    if (!(await page.$(connector(sn, id)))) await click(`.interface-bar [data-device=${sn}]`);
    await hold(await pointAt(connector(sn, id)), over);
  }

  return {
    openAddDialog,
    holdConnector,

    /** Creates a screen, which is then selected, and gives its guid. */
    async createScreen(name: string, snList: readonly string[]): Promise<string> {
      await openAddDialog('Create screen');
      await page.keyboard.type(name);
      for (const sn of snList) await tick(sn);
      await click(DIALOG_OK);
      await untilGone(DIALOG);
      const row = `::-p-xpath(//li[@data-selected="true"][.//*[.="${name}"]])`;
      await until(row);
      return page.$eval(row, (element) => element.getAttribute('data-screen') ?? '');
    },

    /** Drops a connector onto the selected screen: at this place, or in the middle of the editor. */
    async dropConnector(sn: string, id: number, at?: Spot): Promise<void> {
      await holdConnector(sn, id, at ?? (await pointAt('.screen-wrap-actived')));
      await until('.connector-drag-box[data-allowed=true]');
      await page.mouse.up();
      await until(output(sn, id));
      await untilGone('[aria-busy=true]');
    },
  };
}
