import { createContext } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import { formatProductionText } from './productionText';

/** Who speaks in a line of the log. */
export enum ProductionLogType {
  operation = 1,
  device = 2,
}

export enum ProductionMessageType {
  info = 1,
  passed = 2,
  failed = 3,
}

/** One line of the log. */
export interface ProductionLogRecord {
  timeStr?: string;
  logType?: ProductionLogType;
  msgType?: ProductionMessageType;
  msg: string;
}

/** A line of the log as a console writes it. What else it carries stays as it is. */
export type ProductionLogEntry = ProductionLogRecord & Record<string, unknown>;

/**
 * How many lines the panel shows at most. It would grow without end in a run of days, while the file keeps every line.
 */
const SHOWN_LINES = 5000;

const LOG_TYPE_NAMES: Readonly<Record<ProductionLogType, MessageId>> = {
  [ProductionLogType.operation]: 'production-run-log-title',
  [ProductionLogType.device]: 'production-device-log',
};

const MESSAGE_TYPES: Readonly<Record<ProductionMessageType, { readonly text: string }>> = {
  [ProductionMessageType.info]: { text: 'INFO' },
  [ProductionMessageType.passed]: { text: 'PASS' },
  [ProductionMessageType.failed]: { text: 'FAIL' },
};

/** The log of the device or console under test. */
export const productionConsoleLogState = createAtom<readonly ProductionLogRecord[]>('prod-console-log', []);

/** The log of each page while nothing was under test. */
export const productionConsoleLogNoDeviceState = createAtom<Readonly<Record<string, readonly ProductionLogRecord[]>>>(
  'prod-console-log-no-device',
  {},
);

/** The log that the views show, and the way to replace it, as when it is cleared. */
export const ProductionLogContext = createContext<{
  productionLog: readonly ProductionLogRecord[] | undefined;
  setProductionLog(log: readonly ProductionLogRecord[] | undefined): void;
}>({ productionLog: undefined, setProductionLog() {} });

const inBrackets = (text: string | undefined | false | 0) => (text ? `[${text}]` : '');

/** Gives a line as it is shown. A part that is missing leaves its place empty. */
const toDisplayLine = ({ timeStr, logType, msgType, msg }: ProductionLogRecord) =>
  [
    inBrackets(timeStr),
    inBrackets(logType && formatMessage({ id: LOG_TYPE_NAMES[logType] })),
    inBrackets(msgType && MESSAGE_TYPES[msgType]?.text),
    msg,
  ].join(' ');

/** The records in the same order, each with its whole line as `msg`. */
export const formatProductionLogLines = <Line extends ProductionLogRecord>(records: readonly Line[]): Line[] =>
  records.map((record) => ({ ...record, msg: toDisplayLine(record) }));

export const formatConsoleLogLines: (entries: readonly ProductionLogEntry[]) => ProductionLogEntry[] =
  formatProductionLogLines;

/** What is under test now, and on which page. */
let subject = { sn: '', route: '' };

export function logFor(next: Partial<typeof subject>): void {
  const isOther = next.sn !== undefined && next.sn !== subject.sn;
  subject = { ...subject, ...next };
  if (isOther) productionConsoleLogState.set([]);
}

export const makeRegistryKey = (first: string, second: string) => `${first}::${second}`;

/** The files that take the log's lines while the page is open, by folder and subject. */
const logFiles = new Map<string, string>();

/** Adds a line to the log, on the page and in its file. */
export function writeProductionLog(
  msg: string,
  { msgType = ProductionMessageType.info, logType = ProductionLogType.operation } = {},
): void {
  const record = { timeStr: formatTime(new Date()), logType, msgType, msg };
  const append = (lines: readonly ProductionLogRecord[] = []) => [...lines.slice(1 - SHOWN_LINES), record];
  if (subject.sn) productionConsoleLogState.set(append(productionConsoleLogState.get()));
  else {
    const old = productionConsoleLogNoDeviceState.get();
    productionConsoleLogNoDeviceState.set({ ...old, [subject.route]: append(old[subject.route]) });
  }
  void writeToFile(toDisplayLine(record));
}

export const logProduction = (id: MessageId, msgType?: ProductionMessageType) =>
  writeProductionLog(formatProductionText({ id }), { msgType });

let isFileLost = false;

/** Tells only the first time that the file takes no more lines: in a run of hours there are thousands. */
async function writeToFile(line: string): Promise<void> {
  const folder = formatMessage({ id: 'production-log-dir-name' });
  const key = makeRegistryKey(folder, subject.sn);
  const name = logFiles.get(key) ?? `${formatDay(new Date())}-${subject.sn.replace(/[^\w-]/g, '_') || 'no-device'}.log`;
  logFiles.set(key, name);
  const answer = await window.desktopBridge
    ?.writeLogFile({ fileName: `${folder}/${name}`, textArray: [{ msg: line }] })
    .catch((error: unknown) => ({ code: -1, msg: String(error) }));
  const hasFailed = answer !== undefined && answer.code !== 0;
  if (hasFailed && !isFileLost) {
    logger.error('[production] the log file cannot be written', answer);
    toast.error(formatProductionText({ id: 'production-log-file-failed' }, { reason: answer.msg }));
  }
  isFileLost = hasFailed;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

const formatTime = (time: Date) => [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':');

const formatDay = (time: Date) => [time.getFullYear(), time.getMonth() + 1, time.getDate()].map(twoDigits).join('-');
