/*
 * Holds sample configuration files as pairs of path and text, in two lists: one for machines and
 * one that controllers share. Each text is built once, when the module loads, from JSON.stringify
 * or from a template passed through caretLines. Most texts then get an ending, '^#$' or '^^#$',
 * while the garden and schema files get none. The ending stands outside the JSON, so it has to
 * come off before such a text is parsed. The files refer to one another by plain numbers and names
 * that nothing here checks, so a change in one can call for the same change in another.
 */
import { caretLines } from '../wire';

/**
 * Schema 1 points at group 1 of garden.properties through schema.1.groups.1.id=1. That group's
 * switches, board 1 with index 3 and 4, are switches 0 and 1 in garden_ui.properties, which gives
 * them their names. Its iot.seq=1 matches iot.1.seq, and its 1.31 is also temp.0.var. menu.7 names
 * shuipei.json, whose form is in COMMON_FILES, and menu.8 holds the same action as the clickable
 * element in main.json. Sizes equal the number of entries, which count from 1 in menus, groups and
 * schemas but from 0 in garden_ui and housesensor. The recycler's hours run from 22 to 06, past
 * midnight, so the end is the smaller value.
 */
export const MACHINE_FILES: readonly (readonly [path: string, text: string])[] = [
  [
    'config/machines.json',
    JSON.stringify([
      { name: '本地温室', ip: '192.168.68.200', port: 4000, user: 'admin' },
      { name: '水肥机', ip: '192.168.68.201', port: 4005, user: 'admin' },
    ]) + '^#$',
  ],
  [
    'config/ui/main.json',
    JSON.stringify({
      titlename: '水肥机',
      showHead: '1',
      list: [
        { type: '0' },
        { type: '2' },
        {
          type: '1',
          id: 'm1',
          json: {
            base: { width: '600', height: '60', color: '#101c2c' },
            element: [
              {
                type: '2',
                x: '0',
                y: '0',
                width: '200',
                height: '60',
                text: '@ec',
                fontSize: '20',
                fontColor: '#f2f7ff',
                fontName: 'Arial',
                textAlign: '1',
              },
              {
                type: '3',
                x: '200',
                y: '0',
                width: '200',
                height: '60',
                zone: '2',
                address: '1',
                offset: '-1',
                scale: '1000',
                decimal: '2',
                text: '--',
                fontSize: '20',
                fontColor: '#f2f7ff',
                fontName: 'Arial',
                textAlign: '0',
              },
              {
                type: '4',
                x: '420',
                y: '0',
                width: '60',
                height: '60',
                zone: '2',
                address: '5',
                offset: '0',
                items: [
                  { value: 0, pic: 'off.png' },
                  { value: 1, pic: 'on.png' },
                ],
                clickable: '1',
                acttype: '0',
                action: '{{2.5.0}}_1,',
                name: '冲洗',
              },
            ],
          },
        },
      ],
    }) + '^#$',
  ],
  [
    'config/menu.properties',
    caretLines(`
size=8
menu.1.name=配方
menu.1.file=fertilizer/recycle-config.mu
menu.2.name=加温
menu.2.file=fertilizer/recycler-heating.mu
menu.3.name=日志
menu.3.file=fertilizer/recycle-jnl.mu
menu.4.name=调试
menu.4.file=fertilizer/recycler-debug.mu
menu.5.name=短信
menu.5.file=sms-config.mu
menu.6.name=短信记录
menu.6.file=sms-config/sms-history.mu
menu.7.name=水培参数
menu.7.file=shuipei.json
menu.8.name=冲洗
menu.8.file={{2.5.0}}_1,
`) + '^#$',
  ],
  [
    'config/garden_ui.properties',
    caretLines(`
switch.size=3
switch.0.board=1
switch.0.index=3
switch.0.name=*总阀
switch.1.board=1
switch.1.index=4
switch.1.name=东1
switch.2.board=2
switch.2.index=5
switch.2.name=西1
vars=ec|
ec=EC值
`) + '^#$',
  ],
  [
    'config/auto/garden.properties',
    caretLines(`
group.size=1
group.1.id=1
group.1.name=东区
group.1.common_switch.size=0
group.1.mother_group=0
group.1.temp=1.31
group.1.humi=0
group.1.lux=0
group.1.co2=0
group.1.gndtemp=0
group.1.gndhumi=0
group.1.gndec=0
group.1.gndsalt=0
group.1.radi=0
group.1.switch.size=2
group.1.switch.1.board=1
group.1.switch.1.index=3
group.1.switch.2.board=1
group.1.switch.2.index=4
group.1.iot.seq=1
group.1.iot.parameter1=1
group.1.iot.parameter2=0
group.1.iot.parameter3=0
group.1.iot.parameter4=0
`),
  ],
  [
    'config/auto/schema.properties',
    caretLines(`
schema.size=1
schema.1.id=1
schema.1.name=早灌
schema.1.irri_mode=bytime
schema.1.bytime.week=1111111
schema.1.bytime.repeat_days=0
schema.1.bytime.series.size=1
schema.1.bytime.series.1.id=1
schema.1.bytime.series.1.start_time=06:00:00
schema.1.bytime.series.1.irri_method=seconds
schema.1.bytime.series.1.irri_mseconds=15000
schema.1.bytime.series.1.fert_method=always
schema.1.bytime.series.1.soil_humi_chk=0
schema.1.bytime.series.1.soil_humi_stop=0
schema.1.bytime.series.1.illu_chk=0
schema.1.bytime.series.1.temp_chk=0
schema.1.bytime.series.1.humi_chk=0
schema.1.bytime.series.1.radi_chk=0
schema.1.bytime.series.1.irrwithradi=0
schema.1.bytime.series.1.sumRadio=0
schema.1.bytime.series.1.isMutilRadi=0
schema.1.bytime.series.1.fertilizer.mode=ec
schema.1.bytime.series.1.fertilizer.ec=1500
schema.1.bytime.series.1.fertilizer.ph=65
schema.1.bytime.series.1.fertilizer.ph_flag=0
schema.1.bytime.series.1.fertilizer.scale_a=1
schema.1.bytime.series.1.fertilizer.scale_b=1
schema.1.bytime.series.1.fertilizer.scale_c=0
schema.1.bytime.series.1.fertilizer.scale_d=0
schema.1.bytime.series.1.fertilizer.scale_e=0
schema.1.bytime.series.1.fertilizer.scale_f=0
schema.1.groups.size=1
schema.1.groups.1.id=1
`),
  ],
  [
    'config/housesensor.properties',
    caretLines(`
temp.size=1
temp.0.name=室内温度
temp.0.var=1.31
humi.size=1
humi.0.name=室内湿度
humi.0.var=1.37
`) + '^#$',
  ],
  [
    'config/IotInterfaces.properties',
    caretLines(`
iot.size=1
iot.1.seq=1
iot.1.bean=valve
iot.1.name=阀门接口
iot.1.parameter.1.pattern=0-9
iot.1.parameter.2.pattern=0-9
iot.1.parameter.3.pattern=0-9
iot.1.parameter.4.pattern=0-9
`) + '^#$',
  ],
  [
    'config/auto/recycler.properties',
    caretLines(`
group.size=1
group.1.name=A
group.1.ec=1500
group.1.ph=65
group.1.scale1=100
group.1.scale2=100
group.1.scale3=100
group.1.scale4=0
group.1.scale5=0
group.1.scale6=0
group.1.scale=20
group.1.ph_flag=0
group.1.storage_diameter=1000
group.1.storage_min=200
group.1.storage_max=800
group.1.storage_wanted=600
group.1.mother_step_times=60
group.1.step_break_seconds=10
group.1.send_after_addwater=300
group.1.recycle_days=7
group.1.min_pluse=1
group.1.ph_pluse=1
group.1.no_check_ec_on_precircle=0
group.st_hour=22
group.st_minute=00
group.st_second=00
group.end_hour=06
group.end_minute=00
group.end_second=00
`) + '^^#$',
  ],
  [
    'config/auto/recycler_heating.properties',
    caretLines(`
enabled=1
group.size=1
group.1.name=A
group.1.begin_time=08:00:00
group.1.end_time=18:00:00
group.1.target_temperature=450
`) + '^#$',
  ],
];

/** Forms and text-message alarms work on controllers and machines alike. */
export const COMMON_FILES: readonly (readonly [path: string, text: string])[] = [
  [
    'config/ui/shuipei.json',
    JSON.stringify({
      head: '水培参数设置',
      basename: '条件设置',
      base: [
        {
          field: '0.2',
          disc: 'EC3',
          type: '1',
          value: '',
          placehold: '',
          maxlen: 10,
          minlen: 1,
          scale: '10',
        },
        {
          field: '0.6',
          disc: 'pH3',
          type: '2',
          value: '',
          placehold: '',
          maxlen: 10,
          minlen: 1,
          option: [
            { value: '0', display: 'MAX' },
            { value: '1', display: 'min' },
          ],
        },
      ],
    }) + '^#$',
  ],
  [
    'config/init/shuipei.properties',
    caretLines(`
0.2=15
0.6=1
`) + '^^#$',
  ],
  [
    'config/sms.json',
    JSON.stringify({
      housedev: [
        {
          sn: '10000001',
          zone: '1',
          name: '一号温室',
          temp: '1.31',
          humi: '1.37',
          lux: '1.44',
          ip: '192.168.68.200',
          port: '4000',
          color: '',
        },
      ],
      users: [
        {
          name: '张三',
          mobile: '13900000001',
          watch: [
            {
              dev: '10000001',
              zone: '1',
              max_temp: '350',
              min_temp: '50',
              max_humi: '900',
              min_humi: '300',
              max_lux: '80000',
              name: '一号温室-1区',
            },
          ],
          break: '30',
          color: '',
        },
      ],
    }) + '^#$',
  ],
];
