/** Which column of its table a node goes by; '' while neither is in use. */
export type HeatingControlMode = 'opening' | 'waterTemperature' | '';

export interface HeatingCurveRow {
  readonly temperatureDifferenceC: string;
  readonly openingPercent: string;
  readonly waterTemperatureC: string;
}

/** All texts as typed. */
export interface HeatingNode {
  readonly enabled: boolean;
  /** On the RS-485 bus. */
  readonly address: string;
  readonly name: string;
  readonly responsePBand: string;
  readonly lagSeconds: string;
  readonly controlMode: HeatingControlMode;
  readonly curve: readonly HeatingCurveRow[];
}

export interface HeatingConfig {
  readonly targetTemperatureC: string;
  readonly nodes: readonly HeatingNode[];
}

export const EMPTY_HEATING: HeatingConfig = { targetTemperatureC: '', nodes: [] };

export const EMPTY_NODE: HeatingNode = {
  enabled: false,
  address: '',
  name: '',
  responsePBand: '',
  lagSeconds: '',
  controlMode: '',
  curve: Array.from({ length: 5 }, () => ({
    temperatureDifferenceC: '',
    openingPercent: '',
    waterTemperatureC: '',
  })),
};

/** "1", "01" and " 1.0 " are one address. */
export function isAddressTaken({ nodes }: HeatingConfig, index: number): boolean {
  const address = normalized(nodes[index]?.address ?? '');
  return (
    address !== '' && nodes.some((node, i) => i !== index && normalized(node.address) === address)
  );
}

function normalized(address: string): string {
  const trimmed = address.trim();
  return trimmed !== '' && isNumber(trimmed) ? String(Number(trimmed)) : trimmed;
}

/** The first value in a column locks the other one, the last to go frees both. */
export function withCurve(node: HeatingNode, curve: readonly HeatingCurveRow[]): HeatingNode {
  const controlMode = columnInUse(curve);
  const isChosen = controlMode === columnInUse(node.curve);
  return { ...node, curve, controlMode: isChosen ? node.controlMode : controlMode };
}

function columnInUse(curve: readonly HeatingCurveRow[]): HeatingControlMode {
  const hasOpening = isUsed(curve, 'openingPercent');
  if (hasOpening === isUsed(curve, 'waterTemperatureC')) return '';
  return hasOpening ? 'opening' : 'waterTemperature';
}

/** Why the node cannot go by this column. */
export function controlModeFault(
  { curve }: HeatingNode,
  mode: HeatingControlMode,
): string | undefined {
  if (mode === 'opening' && isUsed(curve, 'waterTemperatureC')) return '请先清空水温数据再选择开度';
  if (mode === 'waterTemperature' && isUsed(curve, 'openingPercent')) {
    return '请先清空开度数据再选择水温';
  }
  return undefined;
}

function isUsed(curve: readonly HeatingCurveRow[], column: keyof HeatingCurveRow): boolean {
  return curve.some((row) => row[column] !== '');
}

/** Greatest difference first; behind the numbers what is none, then what is empty. */
export function sortedCurve(curve: readonly HeatingCurveRow[]): readonly HeatingCurveRow[] {
  const rank = ({ temperatureDifferenceC }: HeatingCurveRow): number => {
    const text = temperatureDifferenceC.trim();
    return text === '' ? 2 : isNumber(text) ? 0 : 1;
  };
  return [...curve].sort(
    (a, b) =>
      rank(a) - rank(b) ||
      (rank(a) === 0 ? Number(b.temperatureDifferenceC) - Number(a.temperatureDifferenceC) : 0),
  );
}

const isNumber = (text: string) => Number.isFinite(Number(text));
