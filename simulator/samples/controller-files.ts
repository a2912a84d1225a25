/*
 * Builds the file set of a simulated controller as pairs of path and text. The constants hold the
 * contents: names, menu, screen, sensors and two forms of the same automatic configuration, of
 * which the edition picks one. The texts refer to one another by number and file name, as with job
 * 37 in the configuration and in the runtime file, so a change in one may have to be carried over
 * to others.
 */
import { caretLines } from '../wire';

/**
 * Each list is numbered from 1 and its size must equal the last number, since message 311 reads
 * that many names. Switches and devices are counted separately: the outer net has switches 10 and
 * 11, one for each direction, but is the single device 10, so beyond that point equal numbers do
 * not mean the same equipment.
 */
const NAMES =
  caretLines(`
#nameconfig
switch.size=32
switch.1=风机1
switch.2=风机2
switch.3=风机3
switch.4=循环风机
switch.5=水帘1
switch.6=水帘2
switch.7=加湿
switch.8=补光灯
switch.9=二氧化碳
switch.10=外网进
switch.11=外网退
switch.12=内网进
switch.13=内网退
switch.14=内保温进
switch.15=内保温退
switch.16=湿帘膜收
switch.17=湿帘膜放
switch.18=天窗开
switch.19=天窗关
switch.20=幕布5进
switch.21=幕布5退
switch.22=补光
switch.23=幕布1进
switch.24=幕布1退
switch.25=幕布2进
switch.26=幕布2退
switch.27=幕布3进
switch.28=幕布3退
switch.29=幕布4进
switch.30=幕布4退
switch.31=幕布6进
switch.32=幕布6退
device.size=32
device.1=风机1
device.2=风机2
device.3=风机3
device.4=循环风机
device.5=水帘1
device.6=水帘2
device.7=加湿
device.8=补光灯
device.9=二氧化碳
device.10=外网
device.11=内网
device.12=内保温
device.13=湿帘膜
device.14=天窗
device.15=幕布5
device.16=幕布1
device.17=幕布2
device.18=补光
device.19=备用
device.20=备用
device.21=备用
device.22=备用
device.23=备用
device.24=备用
device.25=幕布3
device.26=幕布4
device.27=幕布6
device.28=备用
device.29=备用
device.30=备用
device.31=备用
device.32=备用
8.48.4=水帘1
vars=8.48.4|
`) + '^#$';

/** On the second site the last ten relays are watering valves. */
const NAMES_WITH_WATERING = NAMES.replace(
  /switch\.(2[3-9]|3[0-2])=[^^]*/g,
  (_, relay: string) => `switch.${relay}=浇水${Number(relay) - 22}`,
);

/**
 * Entry 2 names the file that controllerFiles stores as config/ui/detail.mjson. In entry 3 the
 * file field holds a command instead, the same text as the action of the lamp on the screen.
 */
const MENU =
  caretLines(`
size=3
menu.1.name=水培参数
menu.1.file=shuipei.json
menu.2.name=第二屏
menu.2.file=detail.mjson
menu.3.name=开泵
menu.3.file={{0.2}}_15,
`) + '^#$';

/**
 * The text element with 关 and 开 and the lamp both read zone 8, address 48, so 0 goes with 关 and
 * off.png, and 1 with 开 and on.png. The picture names have to exist in simulator/pictures.ts. In
 * the list, json is an object for the first entry but a path for the second. The closing mark has
 * one caret more than that of the names and the menu.
 */
const SCREEN =
  JSON.stringify({
    titlename: '一号温室',
    list: [
      {
        type: '1',
        id: 'page1',
        json: {
          base: { width: '600', height: '300', color: '#101c2c' },
          element: [
            { type: '0', x: '0', y: '0', width: '600', height: '40', color: '#224466' },
            {
              type: '2',
              x: '10',
              y: '0',
              width: '200',
              height: '40',
              text: '@1.31',
              fontSize: '20',
              fontColor: '#ffffff',
              fontName: 'Arial',
              fontBold: '1',
              textAlign: '1',
            },
            {
              type: '3',
              x: '220',
              y: '0',
              width: '120',
              height: '40',
              zone: '1',
              address: '31',
              offset: '-1',
              scale: '10',
              decimal: '1',
              text: '--',
              fontSize: '20',
              fontColor: '#00ff00',
              fontName: 'Arial',
              textAlign: '0',
            },
            {
              type: '3',
              x: '360',
              y: '0',
              width: '120',
              height: '40',
              zone: '8',
              address: '48',
              offset: '0',
              tranfer: '1',
              trfdata: [
                { k: 0, v: '关' },
                { k: 1, v: '开' },
              ],
              text: '--',
              fontSize: '20',
              fontColor: '#ffffff',
              fontName: 'Arial',
              textAlign: '0',
            },
            {
              type: '4',
              x: '20',
              y: '60',
              width: '80',
              height: '80',
              zone: '8',
              address: '48',
              offset: '0',
              items: [
                { value: 0, pic: 'off.png' },
                { value: 1, pic: 'on.png' },
              ],
              clickable: '1',
              acttype: '0',
              action: '{{0.2}}_15,',
              name: '开泵',
            },
            {
              type: '1',
              x: '120',
              y: '60',
              width: '80',
              height: '80',
              picName: 'on.png',
              clickable: '1',
              acttype: '1',
              ui: '/auto-config',
            },
            {
              type: '5',
              x: '220',
              y: '60',
              width: '40',
              height: '200',
              zone: '1',
              address: '11',
              offset: '-1',
              scale: '1',
              direction: '0',
              color: '#00ff00',
              basecolor: '#333333',
            },
            {
              type: '6',
              x: '300',
              y: '60',
              width: '80',
              height: '80',
              zone: '1',
              address: '37',
              offset: '-1',
            },
          ],
        },
      },
      { type: '3', json: '/pics/frame.html?a=1#b=2', height: '20' },
    ],
  }) + '^#$^';

/**
 * The sensors stand in the order temperature, humidity, CO2, light, which is also the order of the
 * values in the replies to 054 and 308.
 */
const SENSORS =
  '<house><sensors><sensor num="0" seq="0" cn="温度" en="Temperature" decimal="1" unit="℃"/><sensor num="1" seq="0" cn="湿度" en="Humidity" decimal="1" unit="%"/><sensor num="2" seq="0" cn="CO2" en="CO2" decimal="0" unit="PPM"/><sensor num="3" seq="0" cn="光照" en="Light" decimal="0" unit="LUX"/></sensors></house>';

/**
 * Lists become numbered keys with a size key beside them, so adding an entry means raising the
 * size as well. Numbers start at 1 except in light.period, which starts at 0. The top-level size
 * is 4 although rule 2 has no keys. The switch patterns are 32 characters long, as many as there
 * are switch names.
 */
const STANDARD_CONFIGURATION =
  caretLines(`
ascending_threshold=270
constraint.ds.1.code=10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
constraint.ds.1.ctrl=00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
constraint.ds.1.name=风机联锁
constraint.ds.size=1
constraint.ws.1.code=00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
constraint.ws.1.cond=0
constraint.ws.size=1
descending_threshold=220
dir.1=0
hc.1.1=10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
hc.1.canceltemp=1
hc.1.chgtemp=2
hc.1.humi_break_sec=0
hc.1.humi_run_sec=0
hc.1.isWarm=1
hc.1.min_minute=10
hc.1.name=保温
hc.1.size=1
hc.size=1
irac.1.address=3
irac.1.name=空调1
irac.size=1
light.min_light=500
light.period.0.hours=08
light.period.0.id=25
light.period.0.minutes=30
light.period.0.name=补光灯1
light.period.0.offset=25
light.period.size=1
min_duration=20000
rule.1.dev=1
rule.1.group.1.end=00:00:00
rule.1.group.1.rule.1.cancelvalue=10
rule.1.group.1.rule.1.dev=10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
rule.1.group.1.rule.1.pidenabled=0
rule.1.group.1.rule.1.standardwet=0
rule.1.group.1.rule.1.value=255
rule.1.group.1.rule.1.wetcancelvalue=0
rule.1.group.1.rule.size=1
rule.1.group.1.start=06:00:00
rule.1.groupsize=1
rule.3.dev=3
rule.3.group.1.delay=60
rule.3.group.1.end=00:00:00
rule.3.group.1.end_lux=50000
rule.3.group.1.error_lux=45000
rule.3.group.1.start=08:00:00
rule.3.group.1.start_lux=0
rule.3.groupsize=1
rule.3.light_enable=0
rule.4.control=1010000000000000
rule.4.dev=4
rule.4.duration=600
rule.4.wet=550
size=4
triggerjob.1.check_condition=0
triggerjob.1.delay_second=60
triggerjob.1.end=18:00:00
triggerjob.1.id=37
triggerjob.1.name=开风机
triggerjob.1.period_type=0
triggerjob.1.start=08:00:00
triggerjob.1.switcher=10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000
triggerjob.1.trigger_type=1
triggerjob.1.valid=0
triggerjob.size=1
version=3
warn.1.end_time=09:00:00
warn.1.level=0
warn.1.start_time=08:00:00
warn.1.symbol=0
warn.1.type=0
warn.1.value=255
warn.size=1
weatherlight=0
weatherlight.1.id=10
weatherlight.1.lux=800
weatherlight.1.percent=5
weatherlight.2.id=10
weatherlight.2.lux=0
weatherlight.2.percent=0
weatherlight.end_hour=18
weatherlight.end_minute=00
weatherlight.over_max_seconds=60000
weatherlight.over_min_seconds=60000
weatherlight.size=2
weatherlight.start_hour=08
weatherlight.start_minute=00
weatherlight.time=0
`) + '^#$';

/**
 * The same settings as STANDARD_CONFIGURATION, nested as JSON, with arrays in place of numbered
 * keys and sizes, and with numbers still written as strings. The empty object in rules holds the
 * place of rule 2; removing it would shift rules 3 and 4. Some groups have other names here, such
 * as warnings for warn. The closing mark has no caret.
 */
const PRO_CONFIGURATION =
  JSON.stringify({
    constraint: {
      ds: [
        {
          name: '风机联锁',
          code: '10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
          ctrl: '00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
        },
      ],
      ws: [{ cond: '0', code: '00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000' }],
    },
    hc: [
      {
        controls: ['10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000'],
        name: '保温',
        isWarm: '1',
        chgtemp: '2',
        canceltemp: '1',
        min_minute: '10',
        humi_run_sec: '0',
        humi_break_sec: '0',
      },
    ],
    irac: [{ address: '3', name: '空调1' }],
    light: {
      period: [{ id: '25', name: '补光灯1', offset: '25', hours: '08', minutes: '30' }],
      min_light: '500',
    },
    rules: [
      {
        group: [
          {
            rules: [
              {
                value: '255',
                cancelvalue: '10',
                standardwet: '0',
                wetcancelvalue: '0',
                pidenabled: '0',
                dev: '10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
              },
            ],
            start: '06:00:00',
            end: '00:00:00',
          },
        ],
        dev: '1',
      },
      {},
      {
        group: [
          {
            start: '08:00:00',
            end: '00:00:00',
            start_lux: '0',
            end_lux: '50000',
            error_lux: '45000',
            delay: '60',
          },
        ],
        dev: '3',
        light_enable: '0',
      },
      { dev: '4', wet: '550', duration: '600', control: '1010000000000000' },
    ],
    triggerjobs: [
      {
        id: '37',
        name: '开风机',
        start: '08:00:00',
        end: '18:00:00',
        period_type: '0',
        valid: '0',
        trigger_type: '1',
        delay_second: '60',
        check_condition: '0',
        switcher: '10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
      },
    ],
    warnings: [
      {
        type: '0',
        level: '0',
        symbol: '0',
        start_time: '08:00:00',
        end_time: '09:00:00',
        value: '255',
      },
    ],
    weather: {
      thresholds: [
        { lux: '800', id: '10', percent: '5' },
        { lux: '0', id: '10', percent: '0' },
      ],
      time: '0',
      start_hour: '08',
      start_minute: '00',
      end_hour: '18',
      end_minute: '00',
      over_min_seconds: '60000',
      over_max_seconds: '60000',
    },
    version: '3',
    weatherlight: '0',
    ascending_threshold: '270',
    descending_threshold: '220',
    min_duration: '20000',
    dir: { '1': '0' },
  }) + '#$';

const DISABLED_RELAYS = '00100000000000000000000000000000#$';

export type Edition = 'standard' | 'pro';

/**
 * Message 311 reads the names back through this same constant, so both sides follow a change of
 * path.
 */
export const NAME_FILE = 'config/nameconfig.properties';

/**
 * In the pro edition switches 23 to 32 are renamed by number minus 22, so 23 becomes 浇水1 and 32
 * becomes 浇水10, while the device names stay. That replacement runs up to the next caret, so it
 * relies on the entries being joined by carets.
 */
export function nameFile(edition: Edition): string {
  return edition === 'pro' ? NAMES_WITH_WATERING : NAMES;
}

/**
 * Five files belong to the controller as a whole and three more come with each zone, so zones 1
 * and 2 give eleven pairs. The zone goes into the paths unchanged, as in config/auto/1.json for
 * pro and config/auto/1.properties for standard.
 */
export function controllerFiles(edition: Edition, zones: readonly string[]): [string, string][] {
  return [
    [NAME_FILE, nameFile(edition)],
    ['config/menu.properties', MENU],
    ['config/ui/main.json', SCREEN],
    ['config/ui/detail.mjson', SCREEN],
    ['config/h5ui.xml', SENSORS],
    ...zones.flatMap((zone): [string, string][] => [
      edition === 'pro'
        ? [`config/auto/${zone}.json`, PRO_CONFIGURATION]
        : [`config/auto/${zone}.properties`, STANDARD_CONFIGURATION],
      [`config/auto/disable_${zone}.properties`, DISABLED_RELAYS],
      [`runtime/${zone}.properties`, '37.status=2^#$'],
    ]),
  ];
}
