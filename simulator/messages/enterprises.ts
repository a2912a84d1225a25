/*
 * Handles message '321', which lists enterprises and changes their members and devices. The text
 * is split at "#": the part after the code picks the operation, and the meaning of the remaining
 * fields depends on it. Changes are made directly on the objects in the cloud state. Editing an
 * enterprise requires the operator to be among its administrators, while creating one makes the
 * operator its first user and administrator.
 */
import type { CloudHandlers, Exchange } from '../exchange';
import type { Enterprise } from '../state/cloud';

const LIST = '0';
const DEVICES = '1';
const ADD_OR_EDIT = '2';
const SET_DEVICES = '3';
const SET_USERS = '4';
const SET_ADMINS = '5';
const RELOAD = '9';

const DONE = 'S321#00#';

/**
 * Closes each row with "|", the last one too; without items the result is empty.
 */
function rows<T>(items: T[], row: (item: T) => unknown[]): string {
  return items.map((item) => row(item).join(',') + '|').join('');
}

function addOrEdit({ world }: Exchange, fields: string[]): string {
  const [id = '', name = '', chosen = '', edit, operator = ''] = fields;
  const { enterprises } = world.cloud;
  if (!id || !name) return 'S321#01#编号或名称为空';
  const taken = enterprises.find((one) => one.id === id);
  if (edit === '1') {
    const enterprise = enterprises.find((one) => one.id === chosen);
    // An enterprise that does not exist gets the same refusal as one the operator does not
    // administer.
    if (!enterprise?.admins.includes(operator)) return 'S321#01#无权限';
    // An enterprise may keep its own number; only a number held by another one is a clash.
    if (taken && taken !== enterprise) return 'S321#01#编号已存在';
    Object.assign(enterprise, { id, name });
    return DONE;
  }
  if (taken) return 'S321#01#编号已存在';
  enterprises.push({ id, name, users: [operator], admins: [operator], devices: [] });
  return DONE;
}

/**
 * Replaces the whole list instead of adding to it, so an empty text clears it.
 */
function change(enterprise: Enterprise, operation: string, list: string): void {
  const items = list.split('|').filter(Boolean);
  if (operation === SET_USERS) enterprise.users = items;
  else if (operation === SET_ADMINS) enterprise.admins = items;
  else {
    enterprise.devices = items.map((item) => {
      const [series = '', name = '', address = '', type = ''] = item.split(',');
      return { series, name, address, type };
    });
  }
}

export const enterpriseMessages: CloudHandlers = {
  '321': (exchange) => {
    const [, operation = '', ...fields] = exchange.message.split('#');
    const { cloud, sites } = exchange.world;
    const [id = '', operator = '', list = ''] = fields;
    const enterprise = cloud.enterprises.find((one) => one.id === id);
    switch (operation) {
      case LIST: {
        // In this operation the first field is matched against users and administrators, not
        // against enterprise numbers.
        const own = cloud.enterprises.filter(({ users, admins }) =>
          [...users, ...admins].includes(id),
        );
        return (
          DONE + rows(own, (one) => [one.id, one.name, one.users.join('/'), one.admins.join('/')])
        );
      }
      case DEVICES:
        return (
          DONE +
          rows(enterprise?.devices ?? [], ({ series, name, type }) => [
            series,
            name,
            sites.get(series)?.version ?? '',
            type,
          ])
        );
      case ADD_OR_EDIT:
        return addOrEdit(exchange, fields);
      case SET_DEVICES:
      case SET_USERS:
      case SET_ADMINS:
        if (!enterprise?.admins.includes(operator)) return 'S321#01#无权限';
        change(enterprise, operation, list);
        return DONE;
      case RELOAD:
        return id.length === 8 ? DONE : 'S321#01#无权限';
      default:
        return 'error';
    }
  },
};
