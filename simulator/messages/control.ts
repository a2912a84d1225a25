/*
 * Handles the messages that operate a controller: manual and temporary control of a zone, curtain
 * motors, condition tasks, coolers and the LED title. Each handler parses its message, changes the
 * controller's state in place and builds the reply from fixed and sized fields or from parts split
 * by "#". Zone commands share the zone's mode, which decides what is saved and restored when
 * control passes between automatic, half-automatic and manual. Handlers for packed messages read
 * the whole request before they change anything.
 */
import type { Handlers } from '../exchange';
import {
  AUTOMATIC,
  type Controller,
  HALF_AUTOMATIC,
  MANUAL,
  type TemporaryControl,
  cooler,
} from '../state/controller';
import { CURTAIN_OF_MOTOR } from '../state/relays';
import {
  PackedReader,
  UnreadableMessage,
  readProperties,
  short,
  sized,
  writeProperties,
} from '../wire';
import { findZone } from './zones';

const RELAYS = /^[01]{16}$/;

/**
 * The reply is positional, so the order of the parts is part of the protocol. The result code sits
 * in the middle, directly after the running flag: a running control with result "00" gives "200"
 * there.
 */
function temporaryReply(control: TemporaryControl, result: string): string {
  return (
    'S047' +
    short(control.temperature, control.humidity) +
    control.fan1 +
    control.fan2 +
    control.wetCurtain1 +
    control.wetCurtain2 +
    control.nets +
    (control.running ? '2' : '0') +
    result +
    short(control.temperatureReturn, control.humidityReturn) +
    control.circulationFan +
    short(control.runSeconds) +
    control.side +
    control.roof +
    control.keepWarm1 +
    short(control.pauseSeconds) +
    control.keepWarm2 +
    '0' +
    short(0, 0) +
    control.fan3 +
    control.extraNets +
    control.spares +
    control.extraNets
  );
}

/** Reads the settings of a temporary control. Only the command that starts one fills them in. */
function readTemporary(request: PackedReader): TemporaryControl {
  // Array elements are evaluated from left to right, so the temperature is read before the
  // humidity, in the order of the message.
  const [temperature, humidity] = [request.sized(1), request.sized(1)];
  const [fan1, fan2, wetCurtain1, wetCurtain2] = request.list(4, () => request.fix(1));
  const nets = request.fix(2);
  const [temperatureReturn, humidityReturn] = [request.sized(1), request.sized(1)];
  const circulationFan = request.fix(1);
  const runSeconds = request.sized(1);
  const [side, roof, keepWarm1] = request.list(3, () => request.fix(1));
  const pauseSeconds = request.sized(1);
  // This value is dropped, as are some further down, but it must be read to bring the reader to
  // the next field.
  request.sized(2);
  const keepWarm2 = request.fix(1);
  request.fix(1);
  request.sized(1);
  request.sized(1);
  const fan3 = request.fix(1);
  const extraNets = request.fix(2);
  const spares = request.fix(3);
  request.end();
  // The result says running whatever the command was; the caller stores it only for a start and
  // overrides the flag for an unknown zone.
  return {
    running: true,
    temperature,
    humidity,
    fan1: fan1!,
    fan2: fan2!,
    wetCurtain1: wetCurtain1!,
    wetCurtain2: wetCurtain2!,
    nets,
    temperatureReturn,
    humidityReturn,
    circulationFan,
    runSeconds,
    side: side!,
    roof: roof!,
    keepWarm1: keepWarm1!,
    pauseSeconds,
    keepWarm2,
    fan3,
    extraNets,
    spares,
  };
}

/** Returns the code of the n-th condition task, from the configuration file of either edition. */
function taskCode(controller: Controller, zone: string, task: string): string | undefined {
  // The properties file takes precedence: if it exists, the JSON file is not consulted, even when
  // the task is missing from it.
  const standard = controller.files.get(`config/auto/${zone}.properties`);
  if (standard !== undefined) return readProperties(standard).get(`triggerjob.${task}.id`);
  // The end mark "#$", with or without a caret before it, is not JSON and has to go before
  // parsing. An absent or empty file counts as one without tasks.
  const pro = controller.files.get(`config/auto/${zone}.json`)?.replace(/\^?#\$$/, '');
  const { triggerjobs } = JSON.parse(pro || '{}') as { triggerjobs?: { id?: string }[] };
  // Tasks count from 1 and the array from 0, so task "2" is the entry at index 1.
  return triggerjobs?.[Number(task) - 1]?.id;
}

export const controlMessages: Handlers<Controller> = {
  '015': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = findZone(controller, request.sized(1));
    const control = request.fix(1);
    const [relayBank, waterBank] = [request.fix(16), request.fix(16)];
    request.sized(2);
    const netsSetUp = request.fix(1);
    request.fix(1);
    const wateringTimes = request.list(10, () => request.sized(1));
    request.sized(1);
    request.end();
    if (!zone) return 'S01501' + short(0, 0, 0);
    if (control === '1') {
      // Both banks are checked before the zone is touched, so a refused message leaves it as it
      // was.
      if (!RELAYS.test(relayBank) || !RELAYS.test(waterBank))
        throw new UnreadableMessage('relays are "0" or "1"');
      // The relays are saved only on entry to manual mode. A second manual command would otherwise
      // overwrite them with manual states, and control "9" could not bring the earlier ones back.
      if (zone.mode !== MANUAL) {
        zone.automatic = { relayBank: zone.relayBank, waterBank: zone.waterBank };
      }
      zone.temporary.running = false;
      Object.assign(zone, { mode: MANUAL, relayBank, waterBank, netsSetUp, wateringTimes });
    } else if (control === '9') {
      // Saved relays are restored only when leaving manual mode; in other modes the current ones
      // are kept.
      if (zone.mode === MANUAL) Object.assign(zone, zone.automatic);
      zone.mode = AUTOMATIC;
    } else throw new UnreadableMessage(`control ${control}`);
    const { temperature, humidity, light } = zone.climate;
    return 'S01500' + short(temperature, humidity, light);
  },

  '016': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = findZone(controller, request.sized(1));
    const option = request.fix(1);
    const curtain = CURTAIN_OF_MOTOR[request.fix(1)];
    const [forward, back] = [request.sized(1), request.sized(1)];
    request.end();
    if (!zone || curtain === undefined) return 'S01621' + short(0, 0, 0, 0, 0, 0) + '0' + short(0);
    // Options "5" and "6" put the curtain at an end at once, and "7" stores its travel values. Any
    // other option changes nothing and just reports.
    if (option === '5') zone.positions[curtain] = 0;
    if (option === '6') zone.positions[curtain] = 100;
    if (option === '7') {
      zone.travel[curtain] = { forward: Number(forward), back: Number(back) };
    }
    const travel = zone.travel[curtain]!;
    const percent = Math.round(zone.positions[curtain]!);
    // The test uses the rounded percentage: a position of 99.6 counts as 100 and gives "1", while
    // 99.4 gives "0".
    const status = percent === 0 || percent === 100 ? '1' : '0';
    // With forward 60, back 50 and a position of 40, the sized fields are 0, 60, 0, 40, 0 and 110,
    // then a fixed "0", then 50.
    return (
      `S016${status}0` +
      short(0, travel.forward, 0, percent, 0, travel.forward + travel.back) +
      '0' +
      short(travel.back)
    );
  },

  '017': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = request.sized(1);
    const task = request.sized(1);
    const option = request.fix(1);
    request.end();
    const code = taskCode(controller, zone, task);
    if (!code) return 'S01701' + sized(4, '没有该任务');
    // The status is filed under the task's id, not its number, so the number has to be resolved
    // from the configuration first. The other entries of the runtime file are read and written
    // back with it.
    const path = `runtime/${zone}.properties`;
    const states = readProperties(controller.files.get(path) ?? '');
    states.set(`${code}.status`, option === '1' ? '3' : '1');
    controller.files.set(path, writeProperties(states));
    return 'S01700';
  },

  '047': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = findZone(controller, request.sized(1));
    const control = request.fix(1);
    const settings = readTemporary(request);
    if (!zone) {
      return temporaryReply({ ...settings, running: false }, '04');
    }
    // Control "1" passes this check but matches neither branch below, so it only reports the
    // stored settings.
    if (!/^[123]$/.test(control)) throw new UnreadableMessage(`control ${control}`);
    if (control === '2') {
      const { nets, side, roof, keepWarm1, keepWarm2, extraNets, spares } = settings;
      // Joining the seven fields lets one pattern check them all: digits and the letters A and Z
      // are allowed.
      const positions = [nets, side, roof, keepWarm1, keepWarm2, extraNets, spares].join('');
      if (!/^[\dAZ]+$/.test(positions)) throw new UnreadableMessage(`positions ${positions}`);
      zone.temporary = settings;
      zone.mode = HALF_AUTOMATIC;
    }
    if (control === '3') {
      zone.temporary.running = false;
      // A zone in manual mode stays there when a temporary control is stopped. The settings remain
      // stored, so the reply still shows them.
      if (zone.mode === HALF_AUTOMATIC) zone.mode = AUTOMATIC;
    }
    return temporaryReply(zone.temporary, '00');
  },

  '307': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const running = request.fix(1);
    const address = request.sized(1);
    request.sized(1);
    const [temperature, wind] = [request.sized(1), request.sized(1)];
    request.end();
    // The key includes the prefix, so "318" and "319" reach this unit only if their address has it
    // too.
    controller.coolers.set(`daikin ${address}`, cooler('1', '1', temperature, wind, running));
    return 'S30700';
  },

  '318': (controller, { message }) => {
    // The first part is the message code, and empty parts are dropped: "318#a#b#" asks for a and
    // b.
    const addresses = message.split('#').slice(1).filter(Boolean);
    const states = addresses.map((address) => {
      // An unknown address is reported with zeros but is not added to the controller.
      const unit = controller.coolers.get(address) ?? cooler('0', '0', '0', '0', '0');
      const { status, mode, temperature, wind, power, fault, faultText } = unit;
      return [address, status, mode, temperature, wind, power, fault, faultText].join(',') + '#';
    });
    return `S318#00#${states.join('')}`;
  },

  '319': (controller, { message }) => {
    const [, address = '', command = '', mode = '', temperature = '', wind = ''] =
      message.split('#');
    // A unit with fault "1" refuses the command and keeps its state. An unknown address is not
    // refused; the command creates its entry.
    if (controller.coolers.get(address)?.fault === '1') return 'S319#01#设备离线#';
    controller.coolers.set(
      address,
      cooler(command, mode, temperature, wind, command === '2' ? '0' : '1'),
    );
    return 'S319#00#';
  },

  '711': (controller, { message }) => {
    const [, mode, number = '', title = ''] = message.split('#');
    const zone = findZone(controller, number);
    if (!zone) return 'S^01';
    // Mode "1" clears the title. In other modes the title ends at the next "#", and a missing one
    // becomes empty.
    zone.ledTitle = mode === '1' ? '' : title;
    return 'S^00';
  },
};
