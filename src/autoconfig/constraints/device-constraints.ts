import {
  DeviceSwitchCode,
  EMPTY_SWITCH_CODE,
  readSwitchCode,
} from '@core/outputs/device-switch-code';
import { ConstraintEdit, ConstraintKind } from './constraint-kind';

interface DeviceConstraintEdit extends ConstraintEdit {
  readonly restrain_name: string;
  /** While these outputs run or stand so, … */
  readonly code: DeviceSwitchCode;
  /** … these are switched off or driven to a position. */
  readonly ctrl: DeviceSwitchCode;
}

export const deviceConstraints: ConstraintKind<DeviceConstraintEdit> = {
  list: 'constraint.ds.',
  empty: { restrain_name: '', code: EMPTY_SWITCH_CODE, ctrl: EMPTY_SWITCH_CODE },

  columns: (config, entry) => [config.get(`${entry}name`) ?? ''],

  read: (config, entry) => ({
    restrain_name: config.get(`${entry}name`) ?? '',
    code: readSwitchCode(config.get(`${entry}code`)),
    ctrl: readSwitchCode(config.get(`${entry}ctrl`)),
  }),

  write(draft, entry, { restrain_name, code, ctrl }) {
    draft.set(`${entry}name`, restrain_name);
    draft.set(`${entry}code`, code);
    draft.set(`${entry}ctrl`, ctrl);
  },

  keysOf: () => ['name', 'code', 'ctrl'],

  /** A name that the controller has already stays, whatever it holds; an entry without one is given one. */
  fault: ({ restrain_name }, policy, stored) =>
    restrain_name.trim() !== '' && restrain_name === stored?.restrain_name
      ? undefined
      : policy.nameFault(restrain_name),

  codes: ({ code, ctrl }) => [code, ctrl],

  texts: {
    tooMany: '设备约束数量不能超过 1000 条',
    wrongCode: '设备约束条件码和控制码必须是 32 位有效字符',
    noneToModify: '请选择需要修改的设备约束',
    notFound: '未找到要删除的设备约束，请重新选择',
  },
};
