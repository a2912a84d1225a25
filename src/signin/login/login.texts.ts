import { TextSection } from '@core/i18n/language';

export const login = {
  loginmachine: ['登录类型', 'Divice'],
  vmobile: ['竖屏(手机)', 'Portrait(mobile)'],
  hcomputer: ['横屏(电脑)', 'landscape (PC)'],
  plsusr: ['请输入用户代码', 'Please input usercode'],
  usrfm: ['用户代码6-10位', 'Usercode should be 6-10 chars'],
  plspwd: ['请输入用户密码', 'Please input password'],
  pwdfm: ['用户密码6-10位', 'Password should be 6-10 chars'],
  signin: ['签到', 'Sign in'],
  pwderr: ['用户密码错误', 'User password error'],
  isadd: ['本用户不存在，请联系Zelvorn科技', 'Please contact us to add a new user.'],
} as const satisfies TextSection;
