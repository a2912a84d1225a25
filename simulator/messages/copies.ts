/*
 * Keeps named texts in the cloud state and answers requests to list, load, save or delete them.
 * Both message codes share one handler and differ only in the key under which their map is found:
 * copies hang on the series, templates on the edition, so sites of one edition see the same
 * templates.
 */
import type { Exchange, Handler, Handlers } from '../exchange';
import type { Controller } from '../state/controller';
import { PackedReader, UnreadableMessage, sized } from '../wire';

const LIST = '0';
const LOAD = '1';
const DELETE = '2';
const SAVE = '3';

function copyStore(collection: (controller: Controller) => string): Handler<Controller> {
  return (controller, { message, world }: Exchange) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.sized(1);
    const option = request.fix(1);
    const name = request.sized(2);
    const text = request.sized(6);
    request.end();
    const key = collection(controller);
    const copies = world.cloud.copies.get(key) ?? new Map<string, string>();
    world.cloud.copies.set(key, copies);
    const answer = (result: string, content = '') =>
      `S${message.slice(0, 3)}${result}` + sized(6, content);
    if (option === LIST) return answer('00', [...copies.keys()].join('^'));
    if (option === SAVE) {
      copies.set(name, text);
      return answer('00');
    }
    // Saving is handled above this check because it may bring in a new name; loading and deleting
    // need one that exists.
    if (!copies.has(name)) return answer('01', '没有该配置');
    if (option === LOAD) return answer('00', copies.get(name));
    if (option !== DELETE) throw new UnreadableMessage(`operation ${option}`);
    copies.delete(name);
    return answer('00');
  };
}

/** Copies belong to one site; templates serve every site that keeps its configuration the same way. */
export const copyMessages: Handlers<Controller> = {
  '046': copyStore((controller) => `copies of ${controller.series}`),
  '048': copyStore((controller) => `${controller.edition} templates`),
};
