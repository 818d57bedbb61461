// The small desk's source list with very many sources, and bare virtual lists that draw the same rows.
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { Virtuoso } from 'react-virtuoso';
import { rateLimit } from '../../web/common/rateLimit';
import { configureKit } from '../../web/kit/config/kitSettings';
import { SharedConfigProvider } from '../../web/kit/config/providers';
import { ThemeId } from '../../web/kit/theme/tokens';
import { PAGE_MESSAGES_EN_US } from '../../web/orlanmini/messages/dictionaries';
import { InterfaceType, SignalState } from '../../web/orlanmini/model/enums';
import { DoubleRowRowSlot } from '../../web/orlanmini/sources/doubleRow/DoubleRowRowSlot';
import { InputSourceGroupList } from '../../web/orlanmini/sources/list/InputSourceGroupList';
import { LIST_VIEWPORT_EXTENSION } from '../../web/orlanmini/sources/list/RowList';
import { SingleTreeRow } from '../../web/orlanmini/sources/list/tree/SingleTreeRow';
import {
  BUILTIN_PARENT_ID,
  CardStyle,
  type GroupNode,
  SourceDisplay,
  type SourceThumb,
} from '../../web/orlanmini/sources/model/records';
import { groupTreeKey } from '../../web/orlanmini/sources/model/sourceKeys';
import { createSourceListStore } from '../../web/orlanmini/sources/model/sourceListStore';
import { layOutDoubleRow, listSections } from '../../web/orlanmini/sources/rows/doubleRowRows';
import { type ListRow, totalHeightOf } from '../../web/orlanmini/sources/rows/listRow';
import { layOutTree } from '../../web/orlanmini/sources/rows/treeRows';

export type ListStyle = 'default' | 'big' | 'outer';

declare global {
  interface Window {
    /** Shows a list in place of the one before. A bare one has no store, and does not follow signals. */
    showSources(style: ListStyle, isBare: boolean): void;
    /**
     * Makes this many sources a second lose their signal or get it back, all over the list from this one on. Gives the
     * function that ends this and tells how many there were.
     */
    flickerSignals(firstSource: number, perSecond: number): () => number;
    /** How many sources have been drawn since the page was opened. */
    drawnSources: number;
    deleteSourceGroups(groupIds: number[]): void;
  }
}

const GROUPS = 1000;
const SOURCES_PER_GROUP = 5;

const toSource = (sourceId: number): SourceThumb => ({
  sourceId,
  name: `Camera ${sourceId}`,
  state: SignalState.haveSignal,
  type: InterfaceType.HDMI_2_0,
});
const ALL_GROUPS: readonly GroupNode[] = Array.from({ length: GROUPS }, (_, at) => ({
  groupId: at + 1,
  groupName: `Group ${at + 1}`,
  parentId: BUILTIN_PARENT_ID,
  sourceList: Array.from({ length: SOURCES_PER_GROUP }, (_, place) => toSource(at * SOURCES_PER_GROUP + place + 1)),
}));

window.drawnSources = 0;
/** Counts how often cards are drawn: each one asks for its menu then. */
function countDrawing(): null {
  window.drawnSources += 1;
  return null;
}

let store = createSourceListStore();
let groups: GroupNode[] = [];
/** Hands the groups to the list, as often as the window of the small desk does. */
const showGroups = rateLimit(() => store.setState({ groups: [...groups] }));

function BareList<Row extends ListRow>({ rows, draw }: { rows: readonly Row[]; draw(row: Row): ReactNode }) {
  return (
    <Virtuoso
      data={rows}
      heightEstimates={rows.map(totalHeightOf)}
      increaseViewportBy={LIST_VIEWPORT_EXTENSION}
      itemContent={(_, row) => draw(row)}
    />
  );
}

const nothing = () => {};
const common = {
  sourceDisplay: SourceDisplay.card,
  cardStyle: CardStyle.pc,
  signalMenuSlot: countDrawing,
  onToggle: nothing,
};
const allOpen = new Set(ALL_GROUPS.map(({ groupId }) => groupTreeKey(groupId)));

const showBareTree = () => (
  <BareList rows={layOutTree(ALL_GROUPS, allOpen, common)} draw={(row) => <SingleTreeRow {...common} row={row} />} />
);

const showBareDoubleRow = () => (
  <BareList
    rows={layOutDoubleRow(listSections(ALL_GROUPS, false), allOpen, SourceDisplay.card)}
    draw={(row) => <DoubleRowRowSlot {...common} row={row} onToggleCrops={nothing} />}
  />
);

configureKit({ messages: PAGE_MESSAGES_EN_US });
document.body.replaceChildren();
const root = createRoot(document.body.appendChild(document.createElement('div')));
let shown = 0;

window.showSources = (style, isBare) => {
  shown += 1;
  store = createSourceListStore();
  groups = [...ALL_GROUPS];
  showGroups();
  const bare = style === 'big' ? showBareDoubleRow : showBareTree;
  root.render(
    <SharedConfigProvider theme={ThemeId.gray} locale="en-US">
      <div
        key={shown}
        // With a container of the page, the list scrolls in this one.
        className={style === 'outer' ? 'source-list-container video-source-list' : undefined}
        style={{ width: style === 'big' ? 480 : 280, height: 900, overflow: style === 'outer' ? 'auto' : undefined }}
      >
        {isBare ? (
          bare()
        ) : (
          <InputSourceGroupList store={store} panelStyle={style} defaultAllExpanded outerScroll={style === 'outer'}>
            {countDrawing}
          </InputSourceGroupList>
        )}
      </div>
    </SharedConfigProvider>,
  );
};

window.flickerSignals = (firstSource, perSecond) => {
  const total = GROUPS * SOURCES_PER_GROUP;
  const startMs = performance.now();
  let count = 0;
  const timer = setInterval(() => {
    for (; count < ((performance.now() - startMs) * perSecond) / 1000; count++) {
      const source = toSource(((firstSource + count * 7 - 1) % total) + 1);
      const state = Math.floor(count / total) % 2 === 0 ? SignalState.noSignal : SignalState.haveSignal;
      const at = Math.floor((source.sourceId - 1) / SOURCES_PER_GROUP);
      const group = groups[at];
      const sourceList = group?.sourceList?.map((one) => (one.sourceId === source.sourceId ? { ...one, state } : one));
      if (group) groups[at] = { ...group, sourceList };
    }
    showGroups();
  });
  return () => {
    clearInterval(timer);
    return count;
  };
};

window.deleteSourceGroups = (groupIds) => {
  groups = groups.filter(({ groupId }) => !groupIds.includes(groupId));
  showGroups();
};
