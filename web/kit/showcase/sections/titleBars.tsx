/*
 * Shows a title bar with all four window actions and one with none, whose long title has to fit in
 * 400 pixels.
 */
import { TitleBar } from '../../controls/titleBar';
import { Shelf, Specimen, useReports } from '../Specimen';

const ACTIONS = ['minimize', 'maximize', 'restore', 'close'] as const;

export default function TitleBars() {
  const [report, reports] = useReports();
  // Pairs each action with a handler that reports its own name; `Object.fromEntries` makes the
  // `actions` object from them.
  const entries = ACTIONS.map((name) => [name, () => report(name)]);
  return (
    <Shelf title="Title bar">
      <Specimen label="of a window" widthPx={400}>
        <TitleBar title="User manual" actions={Object.fromEntries(entries)} />
      </Specimen>
      <Specimen label="without a window" widthPx={400}>
        <TitleBar title="A very long name that does not fit into the bar of its window" />
      </Specimen>
      {reports}
    </Shelf>
  );
}
