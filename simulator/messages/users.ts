/*
 * Signs users in, lists them and changes them, for controllers and for the sites of the
 * fertigation channel. Both handler tables share the list and the two helpers, which work directly
 * on the device's users array, so a change is seen by the next sign-in or listing. The tables
 * differ in the tail of the sign-in reply and in whether a change must name a manager.
 */
import type { Handlers, Site } from '../exchange';
import type { Controller } from '../state/controller';
import type { Device } from '../state/device';
import { PackedReader, short, sized } from '../wire';

const MANAGER = '1';

function signIn(device: Device, message: string, accepted: string): string {
  const request = new PackedReader(message.slice(3));
  const [code, password] = [request.sized(2), request.sized(2)];
  request.end();
  const user = device.users.find((one) => one.code === code && one.password === password);
  return user ? `S04000${user.type}${accepted}` : 'S040010010';
}

/**
 * Option 3 changes the password, 0 adds or overwrites, 2 deletes and any other value edits. The
 * operator field is read only when withOperator is set, because otherwise the request ends before
 * it.
 */
function changeUsers(device: Device, message: string, withOperator: boolean): string {
  const request = new PackedReader(message.slice(3));
  const option = request.fix(1);
  const [code, password, name] = request.list(3, () => request.sized(2));
  const type = request.fix(1);
  const zone = request.sized(1);
  const operator = withOperator ? request.sized(2) : undefined;
  request.end();
  const answer = (result: string) => `S043${result}` + sized(3, '');
  const place = device.users.findIndex((user) => user.code === code);
  // findIndex gives -1 for an unknown code, and index -1 of an array is undefined, so user doubles
  // as the existence test.
  const user = device.users[place];

  // When users change their own password, the name field carries the new one.
  if (option === '3') {
    if (!user) return answer('al');
    if (user.password !== password) return answer('05');
    user.password = name!;
    return answer('00');
  }
  // Stands below option 3, so changing one's own password needs the old password but no manager.
  if (operator !== undefined) {
    const manager = device.users.find((one) => one.code === operator)?.type === MANAGER;
    if (!manager) return answer('it');
  }
  const unknown = withOperator ? 'al' : '01';
  if (option === '0') {
    const added = { code: code!, password: password!, name: name!, type, zone };
    if (user) Object.assign(user, added);
    else device.users.push(added);
    return answer('00');
  }
  if (!user) return answer(unknown);
  // An edit with an empty password keeps the old one.
  if (option === '2') device.users.splice(place, 1);
  else Object.assign(user, { password: password || user.password, name, type, zone });
  return answer('00');
}

const userList: Handlers<Site> = {
  '041': (site, { message }) => {
    const request = new PackedReader(message.slice(3));
    const [first, last] = [Number(request.sized(1)), Number(request.sized(1))];
    request.end();
    // The last index is inclusive, hence the + 1: 0 and 9 give up to ten users. The reply states
    // the size of this page and then the total.
    const users = site.users.slice(first, last + 1).map((user) => {
      const zone = user.zone ? `${user.zone}区` : '';
      return (
        sized(1, user.code) + sized(2, user.name) + user.type + short(user.zone) + sized(3, zone)
      );
    });
    return 'S041' + short(users.length, site.users.length) + users.join('');
  },
};

export const controllerUserMessages: Handlers<Controller> = {
  ...userList,
  '040': (controller, { message }) => signIn(controller, message, '0' + short(1)),
  '042': (controller) => 'S042' + controller.zones.map((zone) => `${zone.number}号`).join(''),
  '043': (controller, { message }) => changeUsers(controller, message, false),
};

/** On the fertigation channel a change also names the user who asks for it. */
export const fertilizerUserMessages: Handlers<Site> = {
  ...userList,
  '040': (site, { message }) =>
    site.kind === 'machine'
      ? signIn(site, message, '1' + short(1) + '0' + sized(4, 0))
      : signIn(site, message, '0' + short(1)),
  '043': (site, { message }) => changeUsers(site, message, true),
};
