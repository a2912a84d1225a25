import { parseNumber } from '@core/numbers';

/**
 * A user's business figures as text for editing by hand: one line for each item, its pieces in columns, and
 * comments that head the sections. In the user's record "|" separates the sections, "," the items and "/"
 * the pieces.
 */
const COLUMN = 20;
const RULE = '#' + '-'.repeat(29);

const CHANNEL_FORMAT = '，格式：渠道名称   收入   成本(空格可以多个)';
const PROJECT_FORMAT = '，格式：投入项目  投入(空格可以多个)';

function formatString(text: string, width: number): string {
  return text.slice(0, width).padEnd(width);
}

function getLineString(item: string): string {
  const pieces = item.split('/');
  return pieces.map((piece) => formatString(piece, COLUMN)).join('');
}

/** The text form of a record. */
export function loadFromMem(record: string): string {
  if (record === '') return '';
  const [channels = [], projects = [], series = []] = record
    .split('|')
    .map((section) => section.split(',').filter(Boolean).map(getLineString));
  const [header = '', ...rows] = series;
  const lines = [
    ...['#渠道   收入  成本', RULE, ...channels, ''],
    ...['#项目   投入', RULE, ...projects, ''],
    ...['#数据序列', RULE, header, ''],
    // The names once more, each above its column of values
    ...['#' + ' '.repeat(COLUMN - 1) + header, ...rows],
  ];
  return lines.map((line) => `${line}\n`).join('');
}

export function parseString(line: string, separator: string): string[] {
  return line.split(separator).filter(Boolean);
}

function fault(line: string, lineNumber: number, text: string, behind = ''): Error {
  return new Error(`第${lineNumber}行-数据不正确${text}\n[${line}]${behind}`);
}

/**
 * Returns the pieces of a line. A separator within a piece would take the stored record apart in the wrong
 * place.
 */
function piecesOf(line: string, lineNumber: number): string[] {
  const pieces = parseString(line, ' ');
  if (pieces.some((piece) => /[#|,/]/.test(piece))) {
    throw fault(line, lineNumber, '，不能包含 # | , /');
  }
  return pieces;
}

/** The first piece is a name, all others are numbers. */
function withNumbers(
  pieces: readonly string[],
  line: string,
  lineNumber: number,
  format = '',
): string {
  const wrong = pieces.findIndex((piece, k) => k > 0 && parseNumber(piece) === undefined);
  if (wrong > 0) throw fault(line, lineNumber, `,第${wrong}个不是数字${format}`);
  return pieces.join('/');
}

export function getChannelLineString(line: string, lineNumber: number): string {
  const pieces = piecesOf(line, lineNumber);
  if (pieces.length !== 3) throw fault(line, lineNumber, CHANNEL_FORMAT);
  return withNumbers(pieces, line, lineNumber, CHANNEL_FORMAT);
}

export function getCostLineString(line: string, lineNumber: number): string {
  const pieces = piecesOf(line, lineNumber);
  if (pieces.length !== 2) throw fault(line, lineNumber, PROJECT_FORMAT);
  return withNumbers(pieces, line, lineNumber, PROJECT_FORMAT);
}

export function getSerialString(line: string, lineNumber: number): { item: string; count: number } {
  const pieces = piecesOf(line, lineNumber);
  return { item: pieces.join('/'), count: pieces.length };
}

export function getCompareString(line: string, count: number, lineNumber: number): string {
  const pieces = piecesOf(line, lineNumber);
  if (pieces.length !== count + 1) {
    const counts = `n=${count},item=${pieces.length}`;
    throw fault(line, lineNumber, '，数量不符合数据序列定义', counts);
  }
  return withNumbers(pieces, line, lineNumber);
}

/**
 * Returns the record for a text form, behind `prefix`. A comment ends a section that has lines; among the rows
 * of the last section comments are not allowed. Throws an error that says what is wrong with the first faulty
 * line.
 */
export function getOperateString(text: string, prefix = ''): string {
  const sections: string[][] = [];
  let isOpen = false;
  let count = 0;
  for (const [lineNumber, line] of text.split('\n').entries()) {
    if (line === '') continue;
    const rows = sections[2];
    const hasRows = rows !== undefined && rows.length > 1;
    if (line.startsWith('#') && !hasRows) {
      isOpen = false;
    } else if (rows) {
      rows.push(getCompareString(line, count, lineNumber));
    } else {
      if (!isOpen) sections.push([]);
      isOpen = true;
      const items = sections.at(-1)!;
      if (sections.length === 1) items.push(getChannelLineString(line, lineNumber));
      else if (sections.length === 2) items.push(getCostLineString(line, lineNumber));
      else {
        const header = getSerialString(line, lineNumber);
        items.push(header.item);
        count = header.count;
      }
    }
  }
  return prefix + sections.map((items) => items.join(',')).join('|');
}
