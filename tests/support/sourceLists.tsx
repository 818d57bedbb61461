// The small desk's source list with very many sources, and bare virtual lists that draw the same rows.
import { type ReactNode, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { Virtuoso } from 'react-virtuoso';
import { configureKit } from '../../web/kit/config/kitSettings';
import { SharedConfigProvider } from '../../web/kit/config/providers';
import { ThemeId } from '../../web/kit/theme/tokens';
import { PAGE_MESSAGES_EN_US } from '../../web/orlanmini/messages/dictionaries';
import { InterfaceType, SignalState } from '../../web/orlanmini/model/enums';
import { DoubleRowRowSlot } from '../../web/orlanmini/sources/doubleRow/DoubleRowRowSlot';
import { InputSourceGroupList } from '../../web/orlanmini/sources/list/InputSourceGroupList';
import { SingleTreeRow } from '../../web/orlanmini/sources/list/tree/SingleTreeRow';
import { TreeTitleRenderer } from '../../web/orlanmini/sources/list/tree/TreeTitleRenderer';
import { flattenGroupSections } from '../../web/orlanmini/sources/model/groupSections';
import { buildGroupTreeData, collectGroupKeys } from '../../web/orlanmini/sources/model/groupTree';
import {
  BUILTIN_PARENT_ID,
  CardStyle,
  SourceDisplay,
  type SourceThumb,
} from '../../web/orlanmini/sources/model/records';
import { makeSourceKey } from '../../web/orlanmini/sources/model/sourceKeys';
import { buildDoubleRowRows, LIST_VIEWPORT_EXTENSION } from '../../web/orlanmini/sources/rows/doubleRowRows';
import { treeRowHeightsFor } from '../../web/orlanmini/sources/rows/rowMetrics';
import {
  applySingleTreeRowGaps,
  flattenSingleTreeRows,
  rowLayoutOptions,
} from '../../web/orlanmini/sources/rows/treeRows';
import { SourceGroupListProxy } from '../../web/orlanmini/sources/store/SourceGroupListProxy';

export type ListStyle = 'default' | 'big';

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
const groups = Array.from({ length: GROUPS }, (_, at) => ({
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

let handle = new SourceGroupListProxy();

function OurList({ style }: { style: ListStyle }) {
  useEffect(() => {
    handle.initGroups(groups);
  }, []);
  return (
    <InputSourceGroupList controller={handle} panelStyle={style} defaultAllExpanded>
      {countDrawing}
    </InputSourceGroupList>
  );
}

function BareList<Row extends { totalHeight: number }>({
  rows,
  draw,
}: {
  rows: readonly Row[];
  draw(row: Row): ReactNode;
}) {
  return (
    <Virtuoso
      data={rows}
      heightEstimates={rows.map(({ totalHeight }) => totalHeight)}
      increaseViewportBy={LIST_VIEWPORT_EXTENSION}
      itemContent={(_, row) => draw(row)}
    />
  );
}

const nothing = () => {};
const common = {
  sourceDisplay: SourceDisplay.card,
  signalMenuSlot: countDrawing,
  touchDraggingRef: { current: false },
};

function showBareTree(): ReactNode {
  const tree = buildGroupTreeData(groups, { nestCrops: true });
  const rows = applySingleTreeRowGaps(
    flattenSingleTreeRows(tree, collectGroupKeys(tree), treeRowHeightsFor()),
    rowLayoutOptions({}),
  );
  const options = { ...common, customGroupIds: new Set<number>(), groupMetaMap: new Map(), isListDisplay: false };
  return (
    <BareList
      rows={rows}
      draw={(row) => (
        <SingleTreeRow
          {...{ row, isExpanded: true, sourceDisplay: SourceDisplay.card, cardStyle: CardStyle.pc }}
          onToggleExpand={nothing}
          renderTitle={(node) => <TreeTitleRenderer node={node} options={options} />}
        />
      )}
    />
  );
}

function showBareDoubleRow(): ReactNode {
  const rows = buildDoubleRowRows({
    leafGroups: flattenGroupSections(groups),
    expandedSet: new Set(groups.map(({ groupId }) => groupId)),
    columns: 2,
    sourceDisplay: SourceDisplay.card,
    getLeafSources: ({ sources }) => sources,
  });
  const actions = {
    ...{ toggleExpand: nothing, toggleCrops: nothing, onSignalSelect: nothing },
    ...{ onGroupEdit: nothing, onGroupDelete: nothing },
  };
  return (
    <BareList
      rows={rows}
      draw={(row) => <DoubleRowRowSlot {...common} {...{ row, actions, isSingleColumn: false, isCustom: false }} />}
    />
  );
}

configureKit({ messages: PAGE_MESSAGES_EN_US });
document.body.replaceChildren();
const root = createRoot(document.body.appendChild(document.createElement('div')));
let shown = 0;

window.showSources = (style, isBare) => {
  shown += 1;
  handle = new SourceGroupListProxy();
  const bare = style === 'big' ? showBareDoubleRow : showBareTree;
  root.render(
    <SharedConfigProvider theme={ThemeId.gray} locale="en-US">
      <div key={shown} style={{ width: style === 'big' ? 480 : 280, height: 900 }}>
        {isBare ? bare() : <OurList style={style} />}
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
      handle.patchSource(makeSourceKey(source), { state });
    }
  });
  return () => {
    clearInterval(timer);
    return count;
  };
};

window.deleteSourceGroups = (groupIds) => handle.deleteGroups(groupIds);
